/*
 * Puts a power segment and a level slider over one device, which is looked up by id in the
 * session. Each control works on a `HeldValue`: gestures hold a value and let it go, and its
 * callback passes through `save` to the device manager. While a value is held, an effect previews
 * it in the change queue, so that other views of the device can show it too. Both held values are
 * closed with the component.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  OnDestroy,
  untracked,
} from '@angular/core';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ChangeQueue } from '../../cloud/change-queue';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import { AppSessionService } from '../../session/app-session.service';
import { TapFailureService } from '../../ui/dialogs/tap-failure.service';
import { TitleCasePipe } from '../../ui/pipes/title-case.pipe';
import { IotSwitchViewModelContext } from '../models/iot-switch-view-model-context';
import { OnOffState } from '../models/on-off-state';
import { FanSpeedLevelDisplayPipe } from '../pipes/fan-speed-level-display.pipe';
import { IotSwitchManagerService } from '../services/iot-switch-manager.service';
import { DimBarSliderComponent } from './dim-bar-slider.component';
import { HeldValue } from './held-value';

/** ms */
const settlingTime = 100;

/** Power and level of a dimmer, or of a fan, whose level are its four speeds. */
@Component({
  selector: 'app-level-control',
  template: `
    <ion-segment
      mode="ios"
      [swipeGesture]="false"
      [disabled]="!view.connected"
      [value]="power.value ?? ''"
      [attr.aria-label]="'SPOKEN.POWER' | translate"
      (ionChange)="choosePower($any($event.detail.value))"
      (click)="isFan() || choosePower(power.value)"
    >
      @for (state of states; track state) {
        <ion-segment-button [value]="state">
          <ion-label>{{ state | translate | titlecase }}</ion-label>
        </ion-segment-button>
      }
    </ion-segment>
    <app-dim-bar-slider
      [min]="view.minLevel ?? 0"
      [max]="view.maxLevel ?? 100"
      [step]="isFan() ? 25 : 1"
      [showStepLines]="isFan()"
      [value]="level.value ?? 0"
      [indicatorText]="isFan() ? (level.value | fanSpeedLevelDisplay) : (level.value ?? 0) + '%'"
      [label]="(isFan() ? 'SPOKEN.FAN_SPEED' : 'BRIGHTNESS') | translate"
      [disabled]="!view.connected"
      [disabledAppearance]="!view.connected || !view.isOn"
      (valueChange)="level.hold($event)"
      (letGo)="level.letGo()"
      (keyup)="level.letGo()"
    />
  `,
  styles: `
    @use '../../../theme/breakpoints' as *;

    :host {
      display: contents;
    }
    ion-segment {
      width: 13.5rem;
      max-width: 100%;
    }
    app-dim-bar-slider {
      width: 100%;
      height: 38vh;

      @include from($md) {
        height: 22vh;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    DimBarSliderComponent,
    FanSpeedLevelDisplayPipe,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    TitleCasePipe,
    TranslatePipe,
  ],
})
export class LevelControlComponent implements OnDestroy {
  private readonly session = inject(AppSessionService);
  private readonly taps = inject(TapFailureService);
  private readonly devices = inject(IotSwitchManagerService);
  private readonly changes = inject(ChangeQueue);

  readonly modelId = input.required<number>();

  /**
   * A function and not a stored object, so that each call reads the current id and the session's
   * current entry. It gives undefined for an unknown id, hence the `?.` below.
   */
  private readonly device = () => this.session.iotSwitches.get(this.modelId());
  /**
   * Takes the function from the line above, which must therefore stay declared first: field
   * initialisers run in order.
   */
  protected readonly view = new IotSwitchViewModelContext(this.device);
  protected readonly isFan = computed(() => this.view.isFanSpeedController);
  protected readonly states = [OnOffState.ON, OnOffState.OFF];
  protected readonly power = new HeldValue(
    () => this.device()?.power,
    (power) => this.save(() => this.devices.setPowerState(this.modelId(), power)),
    settlingTime,
  );
  /**
   * Saving a level goes through a call that may change the power as well, unlike the one for
   * `power`. An undefined level is sent as 0.
   */
  protected readonly level = new HeldValue(
    () => this.device()?.brightness,
    (level) => this.save(() => this.devices.updateBrightnessWithPowerChange(this.modelId(), level ?? 0)),
    settlingTime,
  );

  /**
   * `effect` needs an injection context, which the constructor gives; called from a later hook,
   * `showEverywhere` would throw. The two held values exist by now, since fields are set before
   * this body runs.
   */
  constructor() {
    this.showEverywhere('power', this.power);
    this.showEverywhere('brightness', this.level);
  }

  ngOnDestroy(): void {
    this.power.close();
    this.level.close();
  }

  /** A tap on the chosen state sends it to a dimmer once more. */
  protected choosePower(power: IotSwitch['power']): void {
    // A tap has no drag, so the value is held and let go in one step.
    this.power.hold(power);
    this.power.letGo();
  }

  /** The device's row, and so all else on screen, follows the hand. */
  private showEverywhere<K extends 'power' | 'brightness'>(member: K, choice: HeldValue<IotSwitch[K]>): void {
    effect((onCleanup) => {
      // Without a held value there is nothing to preview. The cleanup of the run before has then
      // already taken the last preview back.
      if (!choice.isHeld) return;
      // For the member 'brightness' at 60 this is `{ brightness: 60 }`, a change of that one
      // member.
      const held = { [member]: choice.value };
      const id = this.modelId();
      // `preview` returns the function that ends it, which runs before the effect's next run and
      // when the component goes. `untracked` keeps signals read inside `preview` from becoming
      // dependencies, which could make the effect run again on its own changes.
      onCleanup(untracked(() => this.changes.preview('IotSwitch', id, held)));
    });
  }

  /**
   * Takes a function, so that no request starts for a device that isn't connected. The connection
   * is looked up at the time of saving, not of the gesture: a device that went offline in between
   * gets nothing.
   */
  private save(change: () => Promise<unknown>): void {
    if (this.view.connected) void this.taps.watch(change());
  }
}
