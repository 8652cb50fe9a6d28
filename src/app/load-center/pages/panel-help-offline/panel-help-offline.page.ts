import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { SupportContactCardComponent } from '../../../support/components/support-contact-card.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';

/** How to bring a panel's data hub back online. */
@Component({
  selector: 'app-load-center-panel-help-offline',
  template: `
    <ion-header backRoute="/load-center/dashboard" [heading]="'GET_MY_LOAD_CENTER_BACK_ONLINE' | translate" />

    <ion-content>
      <div class="app-web">
        <p>{{ 'WE_PERIODICALLY_RESET_YOUR_LOAD_CENTER' | translate }}</p>
        <h2>{{ 'MANUALLY_RESET' | translate }}</h2>
        <p>{{ 'LOAD_CENTER_MANUAL_RESET_INSTRUCTIONS' | translate }}</p>
        <app-support-contact-card />
      </div>
    </ion-content>
  `,
  styles: `
    .app-web {
      padding-bottom: var(--app-space-6);
    }
    app-support-contact-card {
      margin-top: var(--app-space-6);
    }
    h2 {
      margin-top: var(--app-space-5);
      font: var(--app-type-title);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeaderComponent, SupportContactCardComponent, TranslatePipe],
})
export class LoadCenterPanelHelpOfflinePage {}
