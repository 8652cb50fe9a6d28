/*
 * Lets a person choose the Alexa language of one voice dimmer, log in at Amazon and log out. On
 * entering, the page takes the device id from the navigation state, waits for the session, turns
 * back if the device doesn't fit, and repairs an unusable language. The device is read from the
 * session's rows, and changes go through `save`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { IotSwitch } from '../../../cloud/models/iot-switch';
import { isVoiceDimmerModel } from '../../../devices/models/device-models';
import { IotSwitchManagerService } from '../../../devices/services/iot-switch-manager.service';
import { EnrollmentStartupFlowRouterService } from '../../../enrollment/services/enrollment-startup-flow-router.service';
import { AppSessionService } from '../../../session/app-session.service';
import { watchRows } from '../../../session/real-time/watch-rows';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { LoginWithAmazonButtonComponent } from '../../components/login-with-amazon-button.component';
import { AlexaLanguageCode } from '../../models/alexa';

/** The Alexa options of the voice dimmer that it was opened for. */
@Component({
  selector: 'app-alexa-settings',
  templateUrl: './alexa-settings.page.html',
  styleUrl: '../text-on-wall.scss',
  styles: `
    footer {
      padding-block: var(--app-space-6);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonContent,
    IonItem,
    IonRadio,
    IonRadioGroup,
    LoginWithAmazonButtonComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class AlexaSettingsPage {
  private readonly session = inject(AppSessionService);
  private readonly switches = inject(IotSwitchManagerService);
  private readonly enrollment = inject(EnrollmentStartupFlowRouterService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });
  /**
   * Shared by language changes and the logout, which starts a save inside its own run.
   */
  private readonly saving = pageAction({ mayOverlap: true });
  private readonly id = signal<number | undefined>(undefined);
  /**
   * Lets the code after an await find out whether the page was left in the meantime.
   */
  private isShown = false;

  protected readonly logout = pageAction();
  /** Each is named in its own language. */
  protected readonly languages = [
    { code: AlexaLanguageCode.EN_US, label: 'English (US)' },
    { code: AlexaLanguageCode.EN_CA, label: 'English (Canada)' },
    { code: AlexaLanguageCode.ES_MX, label: 'Español (Latinoamérica)' },
    { code: AlexaLanguageCode.FR_CA, label: 'Français (Canada)' },
  ];
  /**
   * Undefined while no id is known or the session has no row for it.
   */
  protected readonly device = computed(() => this.session.iotSwitches.get(this.id()));
  /**
   * An empty string falls back to US English too, which `??` would let through.
   */
  protected readonly languageOption = computed(() => this.device()?.lang || AlexaLanguageCode.EN_US);

  constructor() {
    watchRows('IotSwitch', () => [this.device()]);
  }

  async ionViewWillEnter(): Promise<void> {
    this.isShown = true;
    // The history keeps it for the browser's Back. The page's own way back from the login wizard doesn't name it anew.
    this.id.update((id) => history.state?.deviceId ?? id);
    // The rows may not be there yet when the app opens right on this page; a lookup before this
    // wait could turn a valid device away.
    await this.session.waitForBootstrap();
    // Without this check, someone who left during the wait would be pulled to the landing page.
    if (!this.isShown) return;
    const device = this.device();
    if (!device || !isVoiceDimmerModel(device.model)) {
      await this.navigation.navigateBack('/landing');
      return;
    }
    // A missing language is left alone and merely shown as US English. Null, a number or an empty
    // string is overwritten with "en-US", while a text such as "fr-CA" stays. Texts outside the
    // list of languages pass as well.
    const isLanguageBroken = device.lang !== undefined && (typeof device.lang !== 'string' || !device.lang);
    if (isLanguageBroken) await this.save({ lang: AlexaLanguageCode.EN_US });
  }

  ionViewWillLeave(): void {
    this.isShown = false;
  }

  protected onLogin(): Promise<void> {
    return this.action.run(() => this.enrollment.startVantraVoiceBleAmazonLoginWizard());
  }

  /** The button stays until the cloud has agreed. */
  protected onLogout(): Promise<void> {
    // The outer run belongs to the logout alone, so its progress can be told from that of a
    // language change.
    return this.logout.run(() => this.save({ configuredAmazon: false }));
  }

  /** The row shows the change at once, and its old value again when the cloud refuses. */
  protected save(change: Partial<IotSwitch>): Promise<void> {
    // Relies on the id being set, which holds once `ionViewWillEnter` has found the device.
    return this.saving.run(() => this.switches.patch(this.id()!, change));
  }
}
