/*
 * Shows the devices that share one power state, with a button that switches all of them to the
 * other state. The rows come from a computed list over the switch manager, so a new power input
 * gives a new list and new texts. An empty list has two meanings: while the page isn't loaded, or
 * when no device counts as on or off, the overlay with its retry shows; otherwise a picture says
 * that everything is in the opposite state. Loading doesn't start by itself: load() has to be
 * called, by the holder or by the overlay's retry.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { AppSessionService } from '../../session/app-session.service';
import { watchRows } from '../../session/real-time/watch-rows';
import { FlexOverlayComponent } from '../../ui/components/flex-overlay.component';
import { TapFailureService } from '../../ui/dialogs/tap-failure.service';
import { pageLoad } from '../../ui/pages/page-load';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';
import { OnOffState, toggle } from '../models/on-off-state';
import { IotSwitchManagerService } from '../services/iot-switch-manager.service';
import { DeviceRowComponent } from './device-row.component';

/**
 * Keyed by the state of the listed devices, so the texts speak of the opposite one. On the ON list
 * the button offers to turn all off, and when that list is empty everything is off, hence the dark
 * picture.
 */
const texts = {
  [OnOffState.ON]: {
    turnAll: 'TURN_ALL_OFF',
    picture: 'all-off.svg',
    nothing: 'ITS_DARK_IN_HERE',
    reason: 'LOOKS_LIKE_ALL_IS_OFF',
  },
  [OnOffState.OFF]: {
    turnAll: 'TURN_ALL_ON',
    picture: 'all-on.svg',
    nothing: 'ITS_BRIGHT_IN_HERE',
    reason: 'LOOKS_LIKE_ALL_IS_ON',
  },
};

/** All devices that are on, or all that are off. One that is switched leaves the list at once. */
@Component({
  selector: 'app-devices-by-power',
  template: `
    <div class="all">
      <ion-button fill="outline" color="app-green-base" (click)="turnAll()">{{
        text().turnAll | translate
      }}</ion-button>
    </div>
    @if (list().length) {
      <div class="app-plate">
        @for (device of list(); track device.id) {
          <app-device-row
            [device]="device"
            (isOnChange)="taps.watch(devices.setPowerState(device.id, $event ? 'ON' : 'OFF'))"
            (levelChange)="taps.watch(devices.updateBrightness(device.id, $event))"
          />
        }
      </div>
    } @else if (!pageLoad.isLoaded || isNothingSwitchable()) {
      <app-flex-overlay [load]="pageLoad" (retry)="load()">{{ 'NO_DEVICES_FOUND' | translate }}</app-flex-overlay>
    } @else {
      <div class="nothing">
        <img alt="" [src]="text().picture | assetPath: 'activities'" />
        <h2>{{ text().nothing | translate }}</h2>
        <p>{{ text().reason | translate }}</p>
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .all {
      display: flex;
      justify-content: center;
      padding: var(--app-space-3) 0 var(--app-space-5);
    }
    .nothing {
      padding-top: var(--app-space-6);
      text-align: center;
    }
    img {
      width: 120px;
      height: 120px;
    }
    h2 {
      margin: var(--app-space-4) 0 var(--app-space-2);
      font: var(--app-type-display);
    }
    p {
      margin: 0;
      color: var(--app-text-soft);
    }
  `,
  host: { class: 'app-web' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, DeviceRowComponent, FlexOverlayComponent, IonButton, TranslatePipe],
})
export class DevicesByPowerComponent {
  protected readonly devices = inject(IotSwitchManagerService);
  /**
   * Single switches, level changes and turnAll() all hand their promise to watch(); loading goes
   * through pageLoad instead.
   */
  protected readonly taps = inject(TapFailureService);

  /**
   * A required input can't be read before it is bound, so the constructor must not call power().
   * The computed values below are lazy and first read it from the template.
   */
  readonly power = input.required<OnOffState>();

  private readonly session = inject(AppSessionService);
  protected readonly pageLoad = pageLoad();

  protected readonly list = computed(() => this.devices.getIotSwitchByPowerState(this.power()));
  /** Then it is neither dark nor bright. */
  protected readonly isNothingSwitchable = computed(
    () => !this.devices.getPoweredOnIotSwitchesCount() && !this.devices.getPoweredOffIotSwitchesCount(),
  );
  protected readonly text = computed(() => texts[this.power()]);

  constructor() {
    // The rows are passed as a function, so they can be read afresh at each call and not just once
    // at construction.
    watchRows('IotSwitch', () => this.session.iotSwitches.values());
  }

  protected async turnAll(): Promise<void> {
    // The list is read before the request starts, and the target is the opposite of the shown
    // state: on the ON list each listed device is sent OFF.
    await this.taps.watch(this.devices.setManyPowerStatesForModels(this.list(), toggle(this.power())));
  }

  /** When its page is entered: after a browser refresh no device is known yet. */
  load(): Promise<void> {
    return this.pageLoad.run(async () => {
      // Devices already in the session are kept and nothing is requested, so entering the page
      // again costs no reload. A retry after a failed first load finds the session still empty and
      // asks again.
      if (this.session.iotSwitches.isEmpty()) await this.devices.loadResidenceDevices();
    });
  }
}
