/*
 * Ends the set-up: it releases the device on entry and offers the ways out of the flow. Entering
 * fills the list of connections first and then disconnects. Finishing ejects the active flow,
 * while the list and its "see all" button eject it and then open the connections page. The
 * heading, message and picture depend on whether the context says that the device may have kept
 * its former network.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { regardless } from '../../../../core/util/async';
import { Connection } from '../../../../integrations/models/connection';
import { HarlundConnectionsService } from '../../../../integrations/services/harlund-connections.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { SetupCompleteViewComponent } from '../../../components/setup-complete-view.component';
import { VantraSmartCompositeEnrollmentApiService } from '../../../services/composite-enrollment-api.service';
import { EnrollmentStartupFlowRouterService } from '../../../services/enrollment-startup-flow-router.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/** The last step: lets go of the device, and shows what it works with. */
@Component({
  selector: 'app-vantra-smart-enrollment-setup-complete',
  template: `
    @let isUncertain = context.mayHaveKeptFormerNetwork;
    <app-setup-complete-view
      [headingKey]="isUncertain ? 'CHECK_DEVICE_NETWORK_HEADER' : 'SETUP_COMPLETE_HAPPY_HEADER'"
      [messageKey]="isUncertain ? 'CHECK_DEVICE_NETWORK_MESSAGE' : 'SETUP_COMPLETE_HAPPY_MESSAGE'"
      [illustration]="isUncertain ? 'home-wifi-network' : 'residence/illustration-success'"
      (finish)="onFinish()"
      (addAnother)="navigation.navigateBack('/enrollment')"
    >
      <header>
        <h2>{{ 'WORKS_WITH_MY_HARLUND' | translate }}</h2>
        <ion-button fill="clear" (click)="onSeeAllConnections()">
          <span class="underline">{{ 'SEE_ALL' | translate }}</span>
        </ion-button>
      </header>
      <ion-list class="app-rows">
        @for (connection of displayedConnections(); track connection.type) {
          <ion-item button detail (click)="onSeeAllConnections()">
            <img slot="start" alt="" [src]="connection.imageAssetPath" />
            <ion-label>{{ connection.name }}</ion-label>
          </ion-item>
        }
      </ion-list>
    </app-setup-complete-view>
  `,
  styles: `
    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
    h2 {
      margin: 0;
      font: var(--app-type-title);
    }
    ion-button {
      --padding-end: 0;
      flex: none;
      margin: 0;
    }
    img {
      width: 32px;
      height: 32px;
      object-fit: contain;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonItem, IonLabel, IonList, SetupCompleteViewComponent, TranslatePipe],
})
export class VantraSmartEnrollmentSetupCompletePage {
  /**
   * Used by the template as well: adding another device navigates back to the start of enrollment
   * without ejecting the flow. The next `initializeFlow` drops the old transport and resets the
   * context.
   */
  protected readonly navigation = inject(NavController);
  protected readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly api = inject(VantraSmartCompositeEnrollmentApiService);
  private readonly flows = inject(EnrollmentStartupFlowRouterService);
  private readonly connections = inject(HarlundConnectionsService);
  /**
   * Shared by both ways out that eject the flow.
   */
  private readonly action = pageAction({ endsWithPage: true });

  /**
   * Empty until the page is entered. The template tracks the rows by `type`, so two connections of
   * the same type must not be put in here.
   */
  protected readonly displayedConnections = signal<Connection[]>([]);

  async ionViewWillEnter(): Promise<void> {
    // Filled before the disconnect is awaited, so that a slow device doesn't hold back the list.
    this.displayedConnections.set([
      this.connections.getAmazonAlexaConnection(),
      this.connections.getGoogleAssistantConnection(),
      this.connections.getIftttConnection(),
    ]);
    // Depending on the transport, this completes the configuration on the device or simply drops
    // the direct link. With no transport there is nothing to do, and the call resolves. The flow
    // itself stays active until one of the actions below ejects it.
    await regardless(this.api.disconnectForEnrollmentFlowCompletion());
  }

  protected onFinish(): Promise<void> {
    return this.action.run(() => this.flows.ejectActiveFlow());
  }

  /**
   * Both the header button and every row come here, so a tap on a row opens the general page and
   * not that one connection.
   */
  protected onSeeAllConnections(): Promise<void> {
    return this.action.run(() => regardless(this.flows.performEjectActionsWithLoadingSpinner()), {
      // Navigates after the ejection has ended, not alongside it. `navigateRoot` makes the
      // connections page the new root, so the back button doesn't return to the finished set-up.
      done: () => this.navigation.navigateRoot('/connections'),
    });
  }
}
