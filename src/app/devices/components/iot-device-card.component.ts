import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { titleCase } from '../../core/util/language';
import { AssetPathService } from '../../ui/icons/asset-path.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { getDeviceIconName, getDeviceIconState } from '../models/device-icons';
import {
  IotSwitchModelType,
  isFourButtonControllerModel,
  isIotBridgeModelType,
  isIotMmaModelType,
} from '../models/device-models';
import { isOn, OnOffState, sanitizeOnOffState, toggle } from '../models/on-off-state';

/**
 * A device on the home screen. Its icon and name switch the power, everything else asks for more. The card shows a
 * tap at once; what becomes of it is the holder's business.
 */
@Component({
  selector: 'app-iot-device-card',
  template: `
    <div [attr.class]="'card iot-device-card-container ' + surface()">
      <div class="top">
        <img alt="" [src]="icon()" />
        <button
          type="button"
          class="more iot-device-card-more"
          [attr.aria-label]="'SPOKEN.DETAILS_OF' | translate: { name: name() }"
        ></button>
      </div>
      <div
        class="label iot-device-card-label-container"
        [attr.role]="canShowStatus() ? 'button' : null"
        [attr.tabindex]="canShowStatus() ? 0 : null"
        [attr.aria-pressed]="canShowStatus() ? isPowerOn() : null"
      >
        <span class="name iot-device-card-name">{{ name() }}</span>
        <span class="status iot-device-card-status">{{ shownStatus() }}</span>
      </div>
    </div>
  `,
  styleUrl: '../../ui/components/plate-card.scss',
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
  // A home shows hundreds of cards: two listeners for all of it, and no blocks that come and go.
  host: { '(click)': 'tap($event)', '(keydown)': 'press($event)' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TranslatePipe],
})
export class IotDeviceCardComponent {
  private readonly assets = inject(AssetPathService);
  private readonly translate = injectTranslate();

  readonly name = input<string | null | undefined>('');
  readonly power = input(OnOffState.OFF, { transform: sanitizeOnOffState });
  readonly model = input<string | null | undefined>(IotSwitchModelType.SWITCH_15A);
  readonly customType = input<string | null | undefined>('');
  /** The level shows in the holder's status text. */
  readonly brightness = input<number | null | undefined>(0);
  readonly canSetLevel = input<boolean | null | undefined>(false);
  readonly connected = input(true, { transform: (connected: unknown) => !!connected });
  readonly status = input<string | null | undefined>();
  /** False where the holder knows of no power to switch, whatever the model. */
  readonly hasPower = input(true);

  readonly powerChange = output<OnOffState>();
  readonly more = output<void>();

  private readonly shownPower = linkedSignal(() => this.power());
  private readonly isBridge = computed(() => isIotBridgeModelType(this.model()));

  readonly isPowerOn = computed(() => isOn(this.shownPower()));
  readonly canShowStatus = computed(
    () => this.connected() && this.hasPower() && !this.isBridge() && !isFourButtonControllerModel(this.model()),
  );
  readonly canShowConnectivityStatus = computed(() => this.connected() && this.isBridge());

  protected readonly icon = computed(() =>
    this.connected()
      ? this.assets.getDynamicIconAbsolutePath(
          getDeviceIconName(this.customType(), this.model()),
          getDeviceIconState(this.isPowerOn()),
        )
      : this.assets.getAbsoluteIconPath('icon-no-wifi/icon-no-wifi.svg'),
  );
  protected readonly shownStatus = computed(() => {
    if (this.canShowStatus()) return this.status();
    if (this.canShowConnectivityStatus()) return this.translate('CONNECTED');
    return this.connected() ? '' : titleCase(this.translate('OFFLINE'));
  });
  protected readonly surface = computed(() => {
    if (!this.connected()) return 'offline';
    if (!this.canShowStatus() || isIotMmaModelType(this.model())) return 'app-plate';
    return this.isPowerOn() ? 'app-plate on' : 'app-plate off';
  });

  /** Controllers, bridges and offline devices have no power to switch. */
  toggleOnState(): void {
    if (!this.canShowStatus()) return;
    this.shownPower.update(toggle);
    this.powerChange.emit(this.shownPower());
  }

  /** For a tap that switches nothing, or is refused before the card was ever given the power that was tapped. */
  forgetTap(): void {
    this.shownPower.set(this.power());
  }

  protected tap(event: Event): void {
    event.stopPropagation();
    const target = event.target as Element;
    const isOnPower = target.closest('.label') || (this.connected() && target.tagName === 'IMG');
    if (isOnPower) this.toggleOnState();
    else this.more.emit();
  }

  /** The dots are a real button; the name only acts as one. */
  protected press(event: KeyboardEvent): void {
    if (!['Enter', ' '].includes(event.key) || !(event.target as Element).classList.contains('label')) return;
    event.preventDefault();
    this.toggleOnState();
  }
}
