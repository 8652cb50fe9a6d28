/*
 * Offers the ways to get help and adapts them to two facts: whether the HomeKit flow is active and
 * whether somebody is signed in. The flow picks the help link, and both together pick the page
 * that the way back leads to. The page keeps no copy of either fact but asks the services each
 * time.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { callOutline, mailOutline, searchOutline } from 'ionicons/icons';
import { HomeKitFlowService } from '../../../homekit/services/homekit-flow.service';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { IconComponent } from '../../../ui/components/icon.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { HrefDirective } from '../../../ui/directives/href.directive';
import { AppTranslationManagerService } from '../../../ui/language/app-translation-manager.service';
import { LegalLinksComponent } from '../../components/legal-links.component';

/** The ways to get help. */
@Component({
  selector: 'app-support-dashboard',
  templateUrl: './support-dashboard.page.html',
  styleUrls: ['../../support-page.scss', './support-dashboard.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    HrefDirective,
    IconComponent,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    LegalLinksComponent,
    PageHeaderComponent,
    RouterLink,
    TranslatePipe,
  ],
})
export class SupportDashboardPage {
  private readonly account = inject(AccountManagerService);
  private readonly homeKit = inject(HomeKitFlowService);
  private readonly translation = inject(AppTranslationManagerService);
  private readonly navigation = inject(NavController);

  protected readonly icons = { searchOutline, callOutline, mailOutline };

  /**
   * Dictionary and flow are looked up on each read, so no link from an earlier state is kept here.
   */
  protected get zenDeskLink(): string {
    const links = this.translation.dynamicZenDeskDictionary;
    return this.homeKit.isHomeKitFlowActive ? links.homekit : links.main;
  }

  protected get userCanSubmitFeedback(): boolean {
    return this.account.isLoggedIn;
  }

  /**
   * The targets are fixed routes and not the last page in the history, so the way back works
   * however this page was opened.
   */
  protected onBack(): Promise<boolean> {
    // Has to come before the account check: somebody in the HomeKit flow may be signed out and
    // would otherwise end up at the login page.
    if (this.homeKit.isHomeKitFlowActive) return this.navigation.navigateBack('/homekit/landing');
    if (!this.account.isLoggedIn) return this.navigation.navigateBack('/login');
    // With skipLocationChange the router shows the tabs without writing a new entry into the
    // browser's history.
    return this.navigation.navigateBack('/landing-tabs', { skipLocationChange: true });
  }
}
