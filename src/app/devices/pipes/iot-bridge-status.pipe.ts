/*
 * Puts a device's connection state into words, translated and then set in title case.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { titleCase } from '../../core/util/language';
import { injectTranslate } from '../../ui/language/inject-translate';

/** "Online" or "Disconnected", of a record that changes in place. */
@Pipe({ name: 'iotBridgeStatus', pure: false })
export class IotBridgeStatusPipe implements PipeTransform {
  private readonly translate = injectTranslate();

  /**
   * Public getters, so that code and subclasses can use or override the wording without a device.
   */
  get onlineText(): string {
    return this.word('ONLINE');
  }

  get offlineText(): string {
    return this.word('DISCONNECTED');
  }

  transform(device: { connected?: boolean } | null | undefined): string {
    // A missing device or an unknown connection state reads as disconnected.
    return device?.connected ? this.onlineText : this.offlineText;
  }

  private word(key: string): string {
    return titleCase(this.translate(key));
  }
}
