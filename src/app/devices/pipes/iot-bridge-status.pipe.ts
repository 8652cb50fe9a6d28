import { inject, Pipe, PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { titleCase } from '../../core/util/language';

/** "Online" or "Disconnected", of a record that changes in place. */
@Pipe({ name: 'iotBridgeStatus', pure: false })
export class IotBridgeStatusPipe implements PipeTransform {
  private readonly translations = inject(TranslateService);

  get onlineText(): string {
    return this.word('ONLINE');
  }

  get offlineText(): string {
    return this.word('DISCONNECTED');
  }

  transform(device: { connected?: boolean } | null | undefined): string {
    return device?.connected ? this.onlineText : this.offlineText;
  }

  private word(key: string): string {
    return titleCase(this.translations.instant(key));
  }
}
