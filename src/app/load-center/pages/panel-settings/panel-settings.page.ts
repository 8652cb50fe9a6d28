/*
 * Hosts the three settings tabs and owns what they share: the loads, the name edit and the
 * deletion. It provides itself under the PanelSettings token, through which the tabs reach the
 * panel and the failure reporting without importing this class; forwardRef is needed because the
 * decorator refers to the class before it is defined. The base class calls initialize() at each
 * entry, which starts the loads of panel, preferences and notifications side by side. The template
 * then lets the notifications tab wait for its own load, and the other two for the panel.
 */
import { ChangeDetectionStrategy, Component, forwardRef, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';
import { NameEdit } from '../../../core/util/name-edit';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { AccountNotificationManagerService } from '../../services/account-notification-manager.service';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { LoadCenterPreferencesService } from '../../services/load-center-preferences.service';
import { PanelPage } from '../panel-page';
import { PanelGeneralTabComponent } from './panel-general-tab.component';
import { PanelNotificationsTabComponent } from './panel-notifications-tab.component';
import { PanelResetTabComponent } from './panel-reset-tab.component';
import { PanelSettings } from './panel-settings';

/** The settings of the panel that the address names. Its three loads neither wait for nor fail with each other. */
@Component({
  selector: 'app-load-center-panel-settings',
  template: `
    <ion-header
      asksBeforeBack
      [heading]="'SETTINGS' | translate"
      [subheading]="name.value"
      (back)="navigation.navigateBack(['/load-center/panel-dashboard', panelId()])"
    />

    <ion-content>
      <div class="app-web form">
        <ion-segment [value]="selectedTab()" (ionChange)="selectedTab.set('' + $event.detail.value)">
          @for (tab of tabs; track tab) {
            <ion-segment-button [value]="tab">
              <ion-label>{{ tab | translate }}</ion-label>
            </ion-segment-button>
          }
        </ion-segment>

        @if (selectedTab() === 'NOTIFICATIONS') {
          @if (notificationsLoad.isLoaded) {
            <app-panel-notifications-tab />
          } @else {
            <app-flex-overlay
              [load]="notificationsLoad"
              text="NOTIFICATIONS_NOT_LOADED"
              (retry)="loadNotifications()"
            />
          }
        } @else if (!load.isLoaded || !panel()) {
          <app-flex-overlay [load]="load" isLoading text="PANEL_NOT_LOADED" (retry)="loadOwnPanel()" />
        } @else if (selectedTab() === 'GENERAL') {
          <app-panel-general-tab
            [name]="name"
            [preferencesLoad]="preferencesLoad"
            (retryPreferences)="loadPreferences()"
            (deleteRequest)="deleteLoadCenter()"
          />
        } @else {
          <app-panel-reset-tab />
        }
      </div>
    </ion-content>
  `,
  styleUrl: '../settings-form.scss',
  styles: `
    ion-label {
      font-size: min(1em, 4vw); /* or the longest word would break on a narrow phone */
      white-space: normal;
      line-height: 1.1;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  providers: [{ provide: PanelSettings, useExisting: forwardRef(() => LoadCenterPanelSettingsPage) }],
  imports: [
    FlexOverlayComponent,
    IonContent,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    PageHeaderComponent,
    PanelGeneralTabComponent,
    PanelNotificationsTabComponent,
    PanelResetTabComponent,
    TranslatePipe,
  ],
})
export class LoadCenterPanelSettingsPage extends PanelPage implements PanelSettings {
  private readonly manager = inject(LoadCenterManagerService);
  private readonly preferences = inject(LoadCenterPreferencesService);
  private readonly notifications = inject(AccountNotificationManagerService);

  /**
   * These are the segment values as well as translation keys, and the template compares them as
   * literal strings. Its last branch takes whatever is left, so a fourth tab without a branch of
   * its own would show the reset tab.
   */
  protected readonly tabs = ['GENERAL', 'NOTIFICATIONS', 'FACTORY_RESET'];
  /**
   * Not touched by initialize(), so a reload leaves the person on the chosen tab.
   */
  protected readonly selectedTab = signal('GENERAL');
  /**
   * Passed down to the general tab instead of holding it back: a failure here still leaves the
   * panel's name and shape editable.
   */
  protected readonly preferencesLoad = pageLoad();
  /**
   * Tested in the template ahead of the panel's load, so notifications can be edited even when the
   * panel could not be loaded.
   */
  protected readonly notificationsLoad = pageLoad();
  private readonly deleting = pageAction();
  /**
   * Receives the panel signal itself, not its present value, so the edit can follow the row that a
   * later load puts in. Base class fields are set up before these, which is why this.panel exists
   * already.
   */
  protected readonly name = new NameEdit(this.panel, (name) => this.manager.patchPanelById(this.panelId(), { name }));

  /**
   * Also called by the base class when a load of the home comes without this panel. None of the
   * three is awaited, so a slow one does not hold up the next.
   */
  protected initialize(): void {
    this.loadOwnPanel();
    this.loadPreferences();
    this.loadNotifications();
  }

  /** The page leaves by itself once its panel is gone. */
  protected deleteLoadCenter(): Promise<void> {
    // There is no navigation after the removal: the base class listens for the 'deleted' change of
    // the panel table and leaves from there. Navigating here too would do it twice.
    return this.deleting.runCovered(() => this.manager.removePanelById(this.panelId()), {
      confirm: () => this.alerts.showDeleteLoadCenterPanelConfirmation(),
      failed: (error) => this.reportFailure(error),
    });
  }

  /**
   * Also the retry of the failure overlay. It runs on the base class's load, whose isLoaded
   * decides there whether a missing panel is looked up again. A 404 from loadPanel() makes the
   * page leave.
   */
  protected loadOwnPanel(): void {
    void this.load.run(() => this.loadPanel());
  }

  /**
   * Called at entry and when the general tab emits retryPreferences.
   */
  protected loadPreferences(): void {
    void this.preferencesLoad.run(() => this.preferences.load());
  }

  protected loadNotifications(): void {
    // Takes no panel id, since subscriptions and triggers belong to the account.
    void this.notificationsLoad.run(() => this.notifications.loadNotificationsAndTriggers());
  }
}
