/*
 * Builds the main menu from its inputs and two fixed lists, without injecting a service. The list
 * of tabs pairs each link with the output for adding something to that tab, while the list of rows
 * gives each entry a function that emits. Most rows share one output and differ only in the
 * address they send with it, so the parent needs a single handler to open all those pages.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { RouterLink, RouterLinkActive } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonNote } from '@ionic/angular/ion-note';
import { IonText } from '@ionic/angular/ion-text';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { HarlundDomainType } from '../../../core/util/domains';
import { SecretButtonDirective } from '../../../ui/directives/secret-button.directive';
import { TitleCasePipe } from '../../../ui/pipes/title-case.pipe';
import { RestrictedDisplayComponent } from '../restricted-display.component';
import { SideMenuRowComponent } from './side-menu-row.component';

/** The main menu. It shows what it is given and reports every tap; only the rows of the tabs are links. */
@Component({
  selector: 'app-side-menu-standard',
  templateUrl: './side-menu-standard.component.html',
  styleUrl: './side-menu.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    IonNote,
    IonText,
    IonTitle,
    IonToolbar,
    RestrictedDisplayComponent,
    RouterLink,
    RouterLinkActive,
    SecretButtonDirective,
    SideMenuRowComponent,
    TitleCasePipe,
    TranslatePipe,
  ],
})
export class SideMenuStandardComponent {
  /** Name of the chosen residence. */
  readonly sideMenuToolbarTitle = input('My Harlund');
  readonly showSplitPane = input(false);
  /**
   * Has no default, so a total that was not set stays distinct from 0 points.
   */
  readonly targetTotalPoints = input<number>();
  readonly currentOrganizationExists = input(false);
  readonly orgName = input<string | undefined>('');
  readonly iconColor = input('app-ocean-darken-40');
  readonly hasUpdatableDevices = input(false);
  /**
   * Has no effect on its own: without hasUpdatableDevices even a count of 3 shows no badge.
   */
  readonly updatableDeviceCount = input(0);
  readonly showLogSendButton = input(false);
  readonly isInstall = input<boolean>();
  readonly focusedResidenceId = input<number>();
  readonly isDevelopment = input(false);
  readonly appVersion = input('0.0.0');
  /**
   * True until the parent says otherwise, which keeps the name in selectedCloud hidden by default.
   */
  readonly hasProdSelected = input(true);
  readonly selectedCloud = input(HarlundDomainType.PROD);

  readonly clickPresentActionSheet = output<void>();
  readonly addDeviceOrRoom = output<void>();
  readonly addActivity = output<void>();
  readonly addSchedule = output<void>();
  /**
   * Carries the address of the page to open, such as '/support'. Settings and logout have outputs
   * of their own and send no address.
   */
  readonly toggleShowView = output<string>();
  readonly clickSettings = output<void>();
  readonly clickLogout = output<void>();
  readonly sendLogs = output<void>();
  readonly secretButtonActivated = output<void>();

  /**
   * The add members hold the outputs themselves, not functions that look them up later. Class
   * fields are initialized from top to bottom, so this list has to stay below the outputs; above
   * them it would pick up undefined.
   */
  protected readonly tabs = [
    {
      textKey: 'HOME_TAB',
      route: '/landing-tabs/devices',
      addTextKey: 'SPOKEN.ADD_TO_HOME',
      add: this.addDeviceOrRoom,
    },
    {
      textKey: 'ACTIVITIES',
      route: '/landing-tabs/activities',
      addTextKey: 'SPOKEN.ADD_ACTIVITY',
      add: this.addActivity,
    },
    {
      textKey: 'SCHEDULES',
      route: '/landing-tabs/schedules',
      addTextKey: 'SPOKEN.ADD_SCHEDULE',
      add: this.addSchedule,
    },
  ];

  /**
   * The functions read the outputs only when a row is tapped, so this list, unlike the tabs,
   * doesn't depend on the order of the fields. The order of the entries does count, for it is the
   * order that the spec expects on the screen. hasUpdateCount stands on the one row that may carry
   * the badge: with hasUpdatableDevices set and a count of 3 its text reads 'SYSTEM_UPDATES 3'.
   */
  protected readonly rows = [
    { textKey: 'INTEGRATIONS', icon: 'ios-color-filter', tap: () => this.toggleShowView.emit('/connections') },
    {
      textKey: 'SYSTEM_UPDATES',
      icon: 'ios-refresh',
      hasUpdateCount: true,
      tap: () => this.toggleShowView.emit('/system-updates'),
    },
    { textKey: 'RESIDENCES', icon: 'ios-home', tap: () => this.toggleShowView.emit('/residence-list') },
    { textKey: 'USERS', icon: 'ios-people', tap: () => this.toggleShowView.emit('/user-list') },
    { textKey: 'SUPPORT', icon: 'ios-chatbubbles', tap: () => this.toggleShowView.emit('/support') },
    {
      textKey: 'LOAD_CENTER_UTILITY',
      icon: 'ios-construct',
      tap: () => this.toggleShowView.emit('/load-center-utility'),
    },
    { textKey: 'SETTINGS', icon: 'ios-cog', tap: () => this.clickSettings.emit() },
    { textKey: 'LOGOUT', icon: 'ios-exit', tap: () => this.clickLogout.emit() },
  ];
}
