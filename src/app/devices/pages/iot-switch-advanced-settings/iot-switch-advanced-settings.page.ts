/*
 * Offers the settings that a device follows by itself and saves each change. Computed lists tell
 * which settings suit the device and which values they have. Changes reach save() either through
 * choose(), which drops those without effect, or directly, and save() patches the device under the
 * watch of the tap failure service. The guidelight times take a longer way, through time contexts
 * owned by the view, which are synced again when a stored time changes.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { IotSwitch } from '../../../cloud/models/iot-switch';
import { idFromAddress } from '../../../core/util/values';
import { pickTime } from '../../../scenes/components/time-picker-sheet.component';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { watchRows } from '../../../session/real-time/watch-rows';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { OnOffToggleComponent } from '../../../ui/components/on-off-toggle.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { SectionHeaderComponent } from '../../../ui/components/section-header.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { ModalController } from '../../../ui/modals/modal-controller';
import { RealTimeDiagnosticsModalService } from '../../../ui/modals/real-time-diagnostics-modal.service';
import { pageLoad } from '../../../ui/pages/page-load';
import { AdvancedSettingsDeviceOptionsSelectComponent } from '../../components/advanced-settings-device-options-select.component';
import { CheckedRowComponent } from '../../components/checked-row.component';
import { DiagnosticsButtonComponent } from '../../components/diagnostics-button.component';
import { InputSettingHeaderComponent } from '../../components/input-setting-header.component';
import { LevelSettingComponent } from '../../components/level-setting.component';
import { LevelChange, PresetAndRangeComponent } from '../../components/preset-and-range.component';
import { HourMinuteTimeContext } from '../../models/hour-minute-time-context';
import { IotSwitchViewModelContext } from '../../models/iot-switch-view-model-context';
import { MotionNightMode } from '../../models/motion';
import { StatusLedDescriptionPipe } from '../../pipes/status-led-description.pipe';
import { DeviceSettingOption, DeviceSettingsService } from '../../services/device-settings.service';
import { IotSwitchManagerService } from '../../services/iot-switch-manager.service';

/** A setting with a fixed list of values. */
interface ChoiceSetting {
  attribute: keyof IotSwitch;
  label: string;
  options: DeviceSettingOption[];
  /** What a device without the attribute counts as. */
  absent?: number;
}

/** When the guidelight begins or ends. */
interface GuidelightTime {
  attribute: 'motionNightBegin' | 'motionNightEnd';
  label: string;
  time: HourMinuteTimeContext;
}

const choice = (
  attribute: keyof IotSwitch,
  label: string,
  options: DeviceSettingOption[],
  absent?: number,
): ChoiceSetting => ({
  attribute,
  label,
  options,
  absent,
});

/** What a device does by itself: its lights, levels, fading, shut-off and motion sensor. Each change is saved at once. */
@Component({
  selector: 'app-iot-switch-advanced-settings',
  templateUrl: './iot-switch-advanced-settings.page.html',
  styleUrl: './iot-switch-advanced-settings.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AdvancedSettingsDeviceOptionsSelectComponent,
    CheckedRowComponent,
    CloseIconComponent,
    DiagnosticsButtonComponent,
    FlexOverlayComponent,
    InputSettingHeaderComponent,
    IonButton,
    IonButtons,
    IonContent,
    LevelSettingComponent,
    NgTemplateOutlet,
    OnOffToggleComponent,
    PageHeaderComponent,
    PresetAndRangeComponent,
    SectionHeaderComponent,
    StatusLedDescriptionPipe,
    TranslatePipe,
  ],
})
export class IotSwitchAdvancedSettingsPage {
  private readonly session = inject(AppSessionService);
  private readonly account = inject(AccountManagerService);
  private readonly devices = inject(IotSwitchManagerService);
  private readonly settings = inject(DeviceSettingsService);
  protected readonly diagnostics = inject(RealTimeDiagnosticsModalService);
  private readonly taps = inject(TapFailureService);
  private readonly modals = inject(ModalController);
  private readonly translate = injectTranslate();
  private readonly navigation = inject(NavController);
  protected readonly pageLoad = pageLoad();

  readonly id = input(0, { transform: idFromAddress });

  protected readonly getDevice = () => this.session.iotSwitches.get(this.id());
  /**
   * Must come before guidelightTimes, which takes two contexts from it while the fields are being
   * initialised.
   */
  protected readonly view = new IotSwitchViewModelContext(this.getDevice);

  /**
   * The status LED is offered for every device, the others depend on it. A dimmable device with
   * auto-off that is no plug-in dimmer gets three rows; a dimmable plug-in dimmer without auto-off
   * gets the status LED alone.
   */
  protected readonly deviceChoices = computed(() => {
    const { model, isDimmable, isPluginDimmer, supportsAutoOff } = this.view;
    const statusLeds = this.settings.getStatusLEDOptionsForModelType(model);
    const choices = [choice('statusLED', 'STATUS_LED_BEHAVIOUR', statusLeds)];
    if (isDimmable && !isPluginDimmer) {
      choices.push(choice('dimLED', 'LED_BAR_BEHAVIOR', this.settings.getDimLedOptions()));
    }
    if (supportsAutoOff) {
      choices.push(choice('autoOffTime', 'AUTO_SHUTOFF_TIME', this.settings.getAutoShutOffTimeOptions()));
    }
    return choices;
  });
  protected readonly bulbChoices = computed(() => [
    choice('loadType', 'BULB_TYPE', this.settings.getLoadTypeSelectionListByModel(this.view.model)),
    choice('fadeOffTime', 'FADE_OFF_RATE', this.settings.getFadeTimes()),
    choice('fadeOnTime', 'FADE_ON_RATE', this.settings.getFadeTimes()),
  ]);
  /**
   * The closing 0 is what a missing disable time or mode counts as. Timeout and night mode name no
   * such value.
   */
  protected readonly motionChoices = computed(() => [
    choice(
      'motionDisableTime',
      'MOTION_SENSING_DISABLED_DURATION',
      this.settings.getMotionSensorDisabledDurationOptions(),
      0,
    ),
    choice('motionMode', 'MOTION_SENSING_MODE', this.settings.getMotionModeOptions(), 0),
    choice('motionTimeout', 'MOTION_OCCUPANCY_TIMEOUT', this.settings.getMotionOccupancyTimeoutOptions()),
    choice('motionNightMode', 'MOTION_NIGHT_LIGHT_MODE', this.settings.getMotionNightModeOptions()),
  ]);
  protected readonly scheduleOptions = computed(() => this.settings.getMotionScheduleOptions());
  /**
   * Built once and holding the view's own context objects, so a time written here is also the
   * view's. The view has to update these objects in place; replaced ones would leave this list
   * with the old ones.
   */
  protected readonly guidelightTimes: GuidelightTime[] = [
    { attribute: 'motionNightBegin', label: 'MOTION_NIGHT_MODE_BEGIN', time: this.view.motionNightBeginContext },
    { attribute: 'motionNightEnd', label: 'MOTION_NIGHT_MODE_END', time: this.view.motionNightEndContext },
  ];

  constructor() {
    // Takes a function because id() still has its default of 0 in the constructor; a device looked
    // up right here would be the wrong one.
    watchRows('IotSwitch', () => [this.getDevice()]);
    // Joins both stored times into one string, since a computed value that comes out equal does
    // not wake the effect. Values of 1320 and 360 give '1320,360', and a change to the device's
    // level leaves that as it is. A missing time joins as an empty part.
    const storedTimes = computed(() =>
      this.guidelightTimes.map(({ attribute }) => this.getDevice()?.[attribute]).join(),
    );
    effect(() => {
      // Read for the dependency alone; the sync finds the values itself.
      storedTimes();
      // Without untracked, signals read during the sync would become dependencies too, and the
      // effect would run for more than the two times.
      untracked(() => this.view.syncMotionScheduleContexts());
    });
  }

  get isMotionNightModeDisabled(): boolean {
    // A missing mode counts as disabled.
    return (this.view.motionNightMode ?? MotionNightMode.DISABLED) === MotionNightMode.DISABLED;
  }

  get displayMotionSettingOptions(): boolean {
    // Either right is enough, but neither helps on a device without a motion sensor.
    const isAllowed = this.account.doesUserHaveAccessToExperimentalFeatures || this.diagnostics.canShowDeveloperOptions;
    return this.view.isMotionSensor && isAllowed;
  }

  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(async () => {
      // The default id of 0 loads nothing. The request is passed as a function, so the session
      // decides when it starts.
      if (this.id() > 0) await this.session.chooseResidenceOf(() => this.devices.loadById(this.id(), true));
    });
  }

  /** A choice that the device has already is not sent. */
  async choose<K extends keyof IotSwitch>(attribute: K, value: IotSwitch[K]): Promise<void> {
    if (this.getDevice()?.[attribute] !== value) await this.save({ [attribute]: value });
  }

  async save(changes: Partial<IotSwitch>): Promise<void> {
    // A device that the session does not hold is not patched, whichever method the change came
    // through.
    if (!this.getDevice()) return;
    // The callback brings the time contexts back in line with the device. pickTime() writes to
    // them before saving, and the effect in the constructor does not run when the stored times
    // stay the same.
    await this.taps.watch(this.devices.patch(this.id(), changes), () => this.view.syncMotionScheduleContexts());
  }

  saveLevel({ name, level }: LevelChange): Promise<void> {
    // Skips the comparison in choose(), so a level is sent even if the device has it already.
    return this.save({ [name]: level });
  }

  returnToLandingPage(): Promise<boolean> {
    return this.navigation.navigateBack('/landing-tabs/devices');
  }

  protected async pickTime(end: GuidelightTime): Promise<void> {
    // Without this in front, the name means the imported function that opens the time sheet, not
    // this method.
    const time = await pickTime(this.modals, new Date(end.time.isoDateTime), this.translate);
    if (!time) return;
    // Written before saving because saveTime() takes its value back out of the context, in the raw
    // form that choose() compares with the stored attribute.
    end.time.isoDateTime = time.toISOString();
    await this.saveTime(end);
  }

  protected saveTime({ attribute, time }: GuidelightTime): Promise<void> {
    return this.choose(attribute, time.getRawValue());
  }
}
