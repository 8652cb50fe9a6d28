/*
 * Builds the settings that fit the accessory's model and writes each change back to it as an
 * attribute. The sections are derived from the accessory, and the value shown for a choice is its
 * raw attribute passed through that setting's sanitizer. Opening the page starts a full read, but
 * waits for it only if some shown choice has no value yet. Writing, identifying and refreshing
 * each run through an action of their own.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { regardless } from '../../../core/util/async';
import { parseIntSafe } from '../../../core/util/values';
import { AdvancedSettingsDeviceOptionsSelectComponent } from '../../../devices/components/advanced-settings-device-options-select.component';
import { PresetAndRangeComponent } from '../../../devices/components/preset-and-range.component';
import { IotSwitchModelType, isFanSpeedControllerModel } from '../../../devices/models/device-models';
import {
  sanitizeAutoShutOffTime,
  sanitizeDimLedMode,
  sanitizeFadeTime,
  sanitizeLoadType,
  sanitizeStatusLedMode,
} from '../../../devices/models/device-settings';
import { StatusLedDescriptionPipe } from '../../../devices/pipes/status-led-description.pipe';
import { DeviceSettingOption, DeviceSettingsService } from '../../../devices/services/device-settings.service';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { SectionHeaderComponent } from '../../../ui/components/section-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { HomekitAccessoryPageBase } from '../../components/homekit-accessory-page-base';
import { AccessoryPropertyName } from '../../models/accessory-property-bindings';
import { HarlundHomeKitAccessory } from '../../models/harlund-homekit-accessory';

/** A setting with a fixed list of values. */
interface ChoiceSetting {
  /**
   * The attribute that the value is read from and written to.
   */
  name: AccessoryPropertyName;
  label: string;
  options: DeviceSettingOption[];
  /**
   * Turns a raw reading into a number for the option list. It always returns a number, so a
   * missing reading must be caught before it is called.
   */
  sanitize: (value: unknown) => number;
}

const choice = (
  name: AccessoryPropertyName,
  label: string,
  options: DeviceSettingOption[],
  sanitize: ChoiceSetting['sanitize'],
): ChoiceSetting => ({ name, label, options, sanitize });

/** What an accessory does by itself: its lights, levels, fading and shut-off. Each change is written at once. */
@Component({
  selector: 'app-homekit-device-advanced-settings',
  templateUrl: './homekit-device-advanced-settings.page.html',
  styleUrl: './homekit-device-advanced-settings.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AdvancedSettingsDeviceOptionsSelectComponent,
    CloseIconComponent,
    FlexOverlayComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    PageHeaderComponent,
    PresetAndRangeComponent,
    SectionHeaderComponent,
    StatusLedDescriptionPipe,
    TranslatePipe,
  ],
})
export class HomekitDeviceAdvancedSettingsPage extends HomekitAccessoryPageBase {
  private readonly settings = inject(DeviceSettingsService);
  private readonly behindOverlay = waitingOverlay();
  private readonly identification = pageAction({ endsWithPage: true });
  private readonly refreshing = pageAction({ endsWithPage: true });
  protected readonly navigation = inject(NavController);

  protected readonly sections = computed(() => {
    const { settings } = this;
    // The empty object covers the time before there is an accessory: canSetLevel is then
    // undefined, which leaves the device section with just the status light and the shut-off time.
    const { model, canSetLevel } = this.accessory() ?? {};
    // Of the models that can set a level, the second-generation plug dimmer is the one that gets
    // no choice for the bar. A 600 W dimmer that can set its level thus has three device choices,
    // the plug dimmer two.
    const hasLedBar = canSetLevel && model !== IotSwitchModelType.PLUG_DIMMER_GEN2;
    const device = [
      choice('statusLedMode', 'STATUS_LED_BEHAVIOUR', settings.getStatusLedOptions(), sanitizeStatusLedMode),
      ...(hasLedBar ? [choice('dimLedMode', 'LED_BAR_BEHAVIOR', settings.getDimLedOptions(), sanitizeDimLedMode)] : []),
      choice('autoOffTime', 'AUTO_SHUTOFF_TIME', settings.getAutoShutOffTimeOptions(), sanitizeAutoShutOffTime),
    ];
    const bulb = [
      choice('loadType', 'BULB_TYPE', settings.getVantraSmartLoadTypeSelections(), sanitizeLoadType),
      choice('fadeOffTime', 'FADE_OFF_RATE', settings.getFadeTimes(), sanitizeFadeTime),
      choice('fadeOnTime', 'FADE_ON_RATE', settings.getFadeTimes(), sanitizeFadeTime),
    ];
    // A fan speed controller that can set its level keeps the second section, but with no choices
    // in it. An accessory that cannot set a level has no such section at all.
    return [
      { title: 'DEVICE_OPTIONS_TITULAR', choices: device },
      ...(canSetLevel
        ? [{ title: 'BULB_OPTIONS_TITULAR', choices: isFanSpeedControllerModel(model) ? [] : bulb }]
        : []),
    ];
  });

  protected override async prepare(accessory: HarlundHomeKitAccessory): Promise<void> {
    await super.prepare(accessory);
    // An unreachable accessory is not read; the page shows whatever values are already known.
    if (!accessory.isReachable) return;
    // Started before the known values are checked, so fresh values are fetched in either case. The
    // check decides only whether the page waits for them.
    const reading = accessory.readAllCharacteristics();
    // Has at least the status light and the shut-off time, so the test below never passes merely
    // because the list is empty. One choice without a value is enough to make the page wait.
    const choices = this.sections().flatMap((section) => section.choices);
    // An accessory may take half a minute to answer, or fall silent.
    if (choices.every((setting) => this.chosen(setting) !== undefined)) void regardless(reading);
    else await reading;
  }

  protected level(name: AccessoryPropertyName): number | undefined {
    // Undefined both without an accessory and without a reading for the attribute.
    return parseIntSafe(this.accessory()?.attribute(name));
  }

  /** Nothing where the accessory has told no value. */
  protected chosen({ name, sanitize }: ChoiceSetting): number | undefined {
    // Compared with undefined and not tested for truth, because 0 is a proper reading. Sanitizing
    // a missing value would yield a number, and prepare would then take it for known and not wait.
    const value = this.level(name);
    return value === undefined ? undefined : sanitize(value);
  }

  protected async choose(setting: ChoiceSetting, value: number): Promise<void> {
    // Compares with the sanitized value. If a raw 7 is sanitized to 5, picking 5 again writes
    // nothing and the accessory keeps its 7. With no reading yet, any pick is written.
    if (value !== this.chosen(setting)) await this.save(setting.name, value);
  }

  protected save(name: AccessoryPropertyName, value: number): Promise<void> {
    // Writes without comparing, unlike choose. The async function gives the action a promise even
    // when there is no accessory, in which case nothing is written.
    return this.writing.run(async () => this.accessory()?.patchAttribute(name, value));
  }

  protected identifyAccessory(): Promise<void> {
    // Goes to the underlying HomeKit accessory directly; no attribute is changed.
    return this.identification.run(async () => this.accessory()?.source.identify());
  }

  protected async onRefresh(refresher: IonRefresher): Promise<void> {
    // Async so that the overlay gets a promise to wait for even without an accessory.
    const read = async () => this.accessory()?.readAllCharacteristics();
    // Completing the refresher in finally makes the pull-down indicator close after a failed read
    // too; otherwise it would keep spinning.
    await this.refreshing.run(() =>
      this.behindOverlay(read, 'LOADING_DEVICE_INFO').finally(() => refresher.complete()),
    );
  }
}
