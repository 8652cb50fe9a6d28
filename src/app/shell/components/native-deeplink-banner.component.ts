/*
 * Offers two outputs and leaves the reaction to the parent: the class itself neither opens a link
 * nor hides the banner.
 */
import { ChangeDetectionStrategy, Component, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CloseIconComponent } from '../../ui/components/close-icon.component';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';

/** Invites people who use the web app on a phone to the phone app. */
@Component({
  selector: 'app-native-deeplink-banner',
  templateUrl: './native-deeplink-banner.component.html',
  styleUrl: './native-deeplink-banner.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, CloseIconComponent, TranslatePipe],
})
export class NativeDeeplinkBannerComponent {
  readonly deeplink = output<void>();
  readonly close = output<void>();

  /**
   * The event is stopped first, so that a tap doesn't also reach click handlers on surrounding
   * elements. The target doubles as the name of the output field, so the two must be renamed
   * together.
   */
  protected emit(target: 'deeplink' | 'close', event: Event): void {
    event.stopPropagation();
    this[target].emit();
  }
}
