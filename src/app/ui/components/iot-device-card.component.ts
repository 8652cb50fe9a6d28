/*
 * Shows one device as a card and turns taps into two outputs, one for the power and one for more
 * details. The bound power feeds a local signal which a tap flips at once; picture, surface and
 * pressed state are all derived from that signal. Model and connection decide whether there is a
 * power to show at all, and the same condition guards the switching. Areas nested in the card stop
 * their clicks, so that one tap gives at most one answer.
 */
import { TitleCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { getDeviceIconName, getDeviceIconState } from '../../devices/models/device-icons';
import {
  IotSwitchModelType,
  isFourButtonControllerModel,
  isIotBridgeModelType,
  isIotMmaModelType,
} from '../../devices/models/device-models';
import { isOn, OnOffState, sanitizeOnOffState, toggle } from '../../devices/models/on-off-state';
import { AssetPathService } from '../icons/asset-path.service';

/**
 * A device on the home screen. Its icon and name switch the power, everything else asks for more. The card shows a
 * tap at once; what becomes of it is the holder's business.
 */
@Component({
  selector: 'app-iot-device-card',
  template: `
    <div class="card iot-device-card-container" [class]="surface()" (click)="askForMore($event)">
      <div class="top">
        @if (connected()) {
          <img alt="" [src]="icon()" (click)="tapPower($event)" />
        } @else {
          <img alt="" [src]="offlineIcon" />
        }
        <button
          type="button"
          class="more iot-device-card-more"
          [attr.aria-label]="'SPOKEN.DETAILS_OF' | translate: { name: name() }"
          (click)="askForMore($event)"
        >
          <ion-icon name="md-more" aria-hidden="true" />
        </button>
      </div>
      <div
        class="label iot-device-card-label-container"
        [attr.role]="canShowStatus() ? 'button' : null"
        [attr.tabindex]="canShowStatus() ? 0 : null"
        [attr.aria-pressed]="canShowStatus() ? isPowerOn() : null"
        (click)="tapPower($event)"
        (keydown.enter)="tapPower($event)"
        (keydown.space)="$event.preventDefault(); tapPower($event)"
      >
        <span class="name iot-device-card-name">{{ name() }}</span>
        @if (canShowConnectivityStatus()) {
          <span class="status iot-device-card-status">{{ 'CONNECTED' | translate }}</span>
        } @else if (canShowStatus()) {
          <span class="status iot-device-card-status">{{ status() }}</span>
        } @else if (!connected()) {
          <span class="status iot-device-card-status">{{ 'OFFLINE' | translate | titlecase }}</span>
        }
      </div>
    </div>
  `,
  styleUrl: './plate-card.scss',
  styles: `
    .off {
      background: var(--app-plate-rest);
    }
    .offline {
      border: 2px dashed var(--app-edge);
      border-radius: var(--app-radius-plate);
      padding: calc(var(--app-space-3) - 2px);
    }
    .on,
    .off {
      .status::before {
        content: '';
        display: inline-block;
        width: 14px;
        height: 4px;
        margin-inline-end: var(--app-space-2);
        vertical-align: middle;
        border-radius: 2px;
        background: var(--app-color-ocean-lighten-40);
      }
    }
    .on .status::before {
      background: var(--app-led);
      outline: 1px solid var(--app-led-plate);
    }
    .app-plate:active:not(:has(:is(button, .label):active)) {
      background: var(--app-plate-rest);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, TitleCasePipe, TranslatePipe],
})
export class IotDeviceCardComponent {
  private readonly assets = inject(AssetPathService);

  readonly name = input<string | null | undefined>('');
  readonly power = input(OnOffState.OFF, { transform: sanitizeOnOffState });
  readonly model = input<string | null | undefined>(IotSwitchModelType.SWITCH_15A);
  readonly customType = input<string | null | undefined>('');
  /** The level shows in the holder's status text. */
  readonly brightness = input<number | null | undefined>(0);
  readonly canSetLevel = input<boolean | null | undefined>(false);
  /**
   * Null and undefined count as offline. The default of true holds only when the input isn't bound
   * at all.
   */
  readonly connected = input(true, { transform: (connected: unknown) => !!connected });
  readonly status = input<string | null | undefined>();

  readonly powerChange = output<OnOffState>();
  readonly more = output<void>();

  /**
   * A tap runs ahead of the holder here, and the next change of `power` takes over again. Binding
   * the same power once more is no change, so a holder who refuses a tap has to let `power` change
   * before the card goes back.
   */
  private readonly shownPower = linkedSignal(() => this.power());
  private readonly isBridge = computed(() => isIotBridgeModelType(this.model()));

  readonly isPowerOn = computed(() => isOn(this.shownPower()));
  /**
   * Decides more than the status line: it also makes the label a button for keyboard and screen
   * reader and lets `toggleOnState` act.
   */
  readonly canShowStatus = computed(
    () => this.connected() && !this.isBridge() && !isFourButtonControllerModel(this.model()),
  );
  /**
   * Excludes `canShowStatus`, as that needs a device which is no bridge. A connected four-button
   * controller meets neither condition and gets no status line.
   */
  readonly canShowConnectivityStatus = computed(() => this.connected() && this.isBridge());

  /**
   * Built once with the component; it uses `assets`, so that field has to stay declared above it.
   */
  protected readonly offlineIcon = this.assets.getAbsoluteIconPath('icon-no-wifi/icon-no-wifi.svg');
  protected readonly icon = computed(() =>
    this.assets.getDynamicIconAbsolutePath(
      getDeviceIconName(this.customType(), this.model()),
      getDeviceIconState(this.isPowerOn()),
    ),
  );
  /**
   * The order matters: offline comes before everything else, whatever the power. Devices without a
   * power, and the models named in the second check, get the plain plate; the small bar before the
   * status is drawn only with `on` or `off`.
   */
  protected readonly surface = computed(() => {
    if (!this.connected()) return 'offline';
    if (!this.canShowStatus() || isIotMmaModelType(this.model())) return 'app-plate';
    return this.isPowerOn() ? 'app-plate on' : 'app-plate off';
  });

  /** Controllers, bridges and offline devices have no power to switch. */
  toggleOnState(): void {
    if (!this.canShowStatus()) return;
    // Flipped before it is emitted, so the holder receives the new state: a card showing OFF emits
    // ON.
    this.shownPower.update(toggle);
    this.powerChange.emit(this.shownPower());
  }

  /**
   * Stops the event even when there is nothing to switch. A tap on a bridge's name therefore does
   * nothing, where it would otherwise reach the card and ask for more.
   */
  protected tapPower(event: Event): void {
    event.stopPropagation();
    this.toggleOnState();
  }

  /**
   * The "more" button lies inside the card, which listens with this same method; without the stop
   * one tap on the button would emit twice.
   */
  protected askForMore(event: Event): void {
    event.stopPropagation();
    this.more.emit();
  }
}
