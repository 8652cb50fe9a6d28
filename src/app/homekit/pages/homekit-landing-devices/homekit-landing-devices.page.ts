/*
 * Lists the accessories of the current home, switches them on and off, and lets the person choose
 * another home. Loading goes through reload, which gets access to the homes first and then fetches
 * the accessories of the current one. It runs on entry, on a pull to refresh, after a choice of
 * home, and while the page is shown also when the app resumes or the current home is replaced. The
 * lists and the add button are computed from the manager, which holds the current home, so the
 * page keeps no copy of its own.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { merge } from 'rxjs';
import { AppPlatform } from '../../../core/platform/app-platform';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { IotDeviceCardComponent } from '../../../devices/components/iot-device-card.component';
import type { OnOffState } from '../../../devices/models/on-off-state';
import { IotSwitchStatusPipe } from '../../../devices/pipes/iot-switch-status.pipe';
import { AppSessionService } from '../../../session/app-session.service';
import { BaseUrlManagerService } from '../../../session/connection/base-url-manager.service';
import { HcsAppManagerService } from '../../../session/hcs-app-manager.service';
import { CustomBackButtonComponent } from '../../../ui/back/custom-back-button.component';
import { HarlundLogoComponent } from '../../../ui/brand/harlund-logo.component';
import { IllustrationComponent } from '../../../ui/components/illustration.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { SecretButtonDirective } from '../../../ui/directives/secret-button.directive';
import { pageLoad } from '../../../ui/pages/page-load';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { HomekitLandingTabBase } from '../../components/homekit-landing-tab-base';
import type { HarlundHomeKitAccessory } from '../../models/harlund-homekit-accessory';
import type { HMHome } from '../../models/hm-home';
import { HomekitEnrollmentStartupFlowRouterService } from '../../services/homekit-enrollment-startup-flow-router.service';
import { HomekitLandingTabType } from '../../services/homekit-landing-tabs.service';
import { VantraHomeKitAccessoryManagerService } from '../../services/vantra-home-kit-accessory-manager.service';

/** The home screen of HomeKit mode: the accessories of one of the phone's homes. */
@Component({
  selector: 'app-homekit-landing-devices',
  templateUrl: './homekit-landing-devices.page.html',
  styleUrl: './homekit-landing-devices.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomBackButtonComponent,
    HarlundLogoComponent,
    IllustrationComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonRefresher,
    IonRefresherContent,
    IonSelect,
    IonSelectOption,
    IonTitle,
    IonToolbar,
    IotDeviceCardComponent,
    IotSwitchStatusPipe,
    LoadFailureComponent,
    SecretButtonDirective,
    TranslatePipe,
  ],
})
export class HomekitLandingDevicesPage extends HomekitLandingTabBase {
  private readonly session = inject(AppSessionService);
  private readonly features = inject(HcsAppManagerService);
  private readonly behindOverlay = waitingOverlay();
  /**
   * Holds the subscription that lasts from entering the page to leaving it.
   */
  private readonly whileShown = new RxSubscriptionContext();
  /**
   * The manager is asked first, so the feature is not looked up before the homes have been
   * initialized.
   */
  private readonly hasTwoWireAccess = computed(
    () => this.manager.didInitialize && this.features.doesUserHave2WireAccess,
  );

  protected readonly manager = inject(VantraHomeKitAccessoryManagerService);
  protected readonly enrollment = inject(HomekitEnrollmentStartupFlowRouterService);
  protected readonly baseUrls = inject(BaseUrlManagerService);
  protected readonly navigation = inject(NavController);

  /**
   * A plain function, yet called the same way as the input signal that the sign-up tabs use, so
   * the base class can read the type alike from both.
   */
  readonly tabType = () => HomekitLandingTabType.devices;

  protected readonly load = pageLoad();
  /**
   * Sorted by model, and by name within a model. A QDM02 called "Porch" comes before a QSW02
   * called "Attic", since the models already differ. Two QDM02 compare as 0 there, so "Attic" then
   * comes before "Porch".
   */
  protected readonly homeAccessories = computed(() =>
    this.manager
      .accessoriesOf(this.manager.currentHome)
      .sort((a, b) => a.model.localeCompare(b.model) || a.name.localeCompare(b.name)),
  );
  /**
   * Without a current home there is nothing to add to, so the button stays away even for somebody
   * with the experimental features.
   */
  protected readonly showAddButton = computed(
    () => !!this.manager.currentHome && (this.enrollment.allowExperimentalFeatures() || this.hasTwoWireAccess()),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Returning to the app does not enter the page again, so the resume has to be listened for.
    // Access or accessories may have changed in the meantime.
    this.whileShown.set(
      merge(AppPlatform.resumeCycle, this.manager.onCurrentHomeReplaced).subscribe(() => void this.reload()),
    );
    // The first load does not wait for one of the events above.
    void this.reload();
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    // Ends the subscription, so a resume or a replaced home no longer reloads a page that is out
    // of sight.
    this.whileShown.clear();
  }

  protected selectHome(home: HMHome): void {
    // Must come before the reload, which reads the current home from the manager to know whose
    // accessories to fetch.
    this.manager.updateCurrentHome(home);
    void this.reload();
  }

  protected async refresh(refresher: IonRefresher): Promise<void> {
    // Since reload does not reject, complete is reached after a failed load as well and the
    // refresher does not keep spinning.
    await this.reload();
    await refresher.complete();
  }

  protected async setPower(
    accessory: HarlundHomeKitAccessory,
    power: OnOffState,
    card: IotDeviceCardComponent,
  ): Promise<void> {
    // The card holds on to the tap until the accessory has accepted the new state. Forgetting it
    // sooner would let the card fall back to the old state while the command is still under way.
    await accessory.setPowerState(power);
    card.forgetTap();
  }

  /** Never rejects. After a failure the cards that are on screen stay. */
  protected reload(): Promise<void> {
    // The visibility is checked inside the action, at the time the work starts, and a hidden
    // landing page makes the load end without touching the manager. The overlay covers just the
    // real loading.
    return this.load.run(async () => {
      // Who has gone back to the login page meanwhile must not be put into HomeKit mode again.
      if (this.isLandingPageVisible) await this.behindOverlay(() => this.loadAccessories());
    });
  }

  private async loadAccessories(): Promise<void> {
    // The argument is true just when no home is current. A result of false becomes an error, so
    // that the load is marked as failed instead of showing an empty home.
    const { manager } = this;
    // Somebody without a home may just have made one in the Home app.
    if (!(await manager.initialize(!manager.currentHome))) throw new Error('no access to the homes');
    // Read again after initialize, which may have set a home. If there still is none, the load
    // ends normally with nothing fetched.
    if (manager.currentHome) await manager.getAccessoriesForHome(manager.currentHome);
  }
}
