/*
 * Shows the breaker panels of the current residence and loads them anew each time the page is
 * entered. The rows stay in place whatever the load does: the spinner appears only while there are
 * none, and a failure above existing rows takes its compact form. What is loaded isn't read from
 * the result; the template looks at the session's own collection.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { AppSessionService } from '../../../session/app-session.service';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageLoad } from '../../../ui/pages/page-load';
import { PanelRowsComponent } from '../../components/panel-rows.component';

/** The panels of the chosen home. */
@Component({
  selector: 'app-load-center-panels',
  template: `
    <ion-header backRoute="/load-center" [heading]="'PANELS' | translate" />

    <ion-content>
      @let isEmpty = session.residentialBreakerPanels.isEmpty();
      @if (load.didFail) {
        <app-load-failure text="PANELS_NOT_LOADED" [compact]="!isEmpty" (retry)="initialize()" />
      } @else if (load.isLoading && isEmpty) {
        <app-list-spinner />
      }
      <app-panel-rows />
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonContent,
    ListSpinnerComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    PanelRowsComponent,
    TranslatePipe,
  ],
})
export class LoadCenterPanelsPage {
  protected readonly session = inject(AppSessionService);
  protected readonly load = pageLoad();
  private readonly whileShown = new RxSubscriptionContext();

  ionViewWillEnter(): void {
    // Ionic can keep a page alive beneath others, so the subscription lasts from enter to leave
    // and not for the component's lifetime. Otherwise a hidden page would reload at a change of
    // residence.
    this.whileShown.set(this.session.onOtherResidence.subscribe(() => this.initialize()));
    this.initialize();
  }

  ionViewWillLeave(): void {
    this.whileShown.clear();
  }

  protected initialize(): void {
    void this.load.run(() => this.session.loadResidentialBreakerPanelsAndBreakers());
  }
}
