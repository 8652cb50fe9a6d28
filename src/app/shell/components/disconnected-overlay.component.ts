/*
 * Hands two fixed pairs of translation keys to the connection service and draws the pair that
 * comes back, or nothing for null. The choice is made anew at each check of the view, and no state
 * is kept here.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ConnectionManagerService } from '../../session/connection/connection-manager.service';
import { IconComponent } from '../../ui/components/icon.component';

const cloudNotice = { titleKey: 'DISCONNECTED_HCS', textKey: 'DISCONNECTED_HCS_DESCRIPTION' };
const internetNotice = { titleKey: 'DISCONNECTED_INTERNET', textKey: 'DISCONNECTED_INTERNET_DESCRIPTION' };

/** Covers the page while the internet or the cloud can't be reached, and says which of them. */
@Component({
  selector: 'app-disconnected-overlay',
  template: `
    @if (notice; as notice) {
      <div class="layer">
        <section class="app-plate" role="alert">
          <app-icon name="icon-no-wifi/icon-no-wifi" />
          <h2>{{ notice.titleKey | translate }}</h2>
          <p>{{ notice.textKey | translate }}</p>
        </section>
      </div>
    }
  `,
  styleUrl: './disconnected-overlay.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, TranslatePipe],
})
export class DisconnectedOverlayComponent {
  private readonly connection = inject(ConnectionManagerService);

  /**
   * The position of the arguments matters: the notice for the cloud goes first, the one for the
   * internet second. The view is OnPush, so a new state of the connection shows once something
   * marks it for checking.
   */
  protected get notice(): typeof cloudNotice | null {
    return this.connection.returnDisconnectionValueBasedOnType(cloudNotice, internetNotice);
  }
}
