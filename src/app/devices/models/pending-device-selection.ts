import { signal } from '@angular/core';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import { liveRecord } from '../../core/util/live-record';
import { isOn } from './on-off-state';

/**
 * One device in a list from which people choose devices and their states. What is chosen lives here, never in the
 * record; give it a copy, so that a change of the device meanwhile doesn't replace what was chosen.
 */
export class PendingDeviceSelection {
  private readonly selected = signal(false);
  private readonly on = signal(false);
  private readonly level = signal<number | undefined>(undefined);

  readonly device: IotSwitch;

  constructor(device: IotSwitch) {
    this.device = liveRecord(device);
    this.on.set(isOn(device.power));
    this.level.set(device.brightness || device.maxLevel);
  }

  get isSelected(): boolean {
    return this.selected();
  }

  /** Deselecting also switches off; selecting leaves the power as it was. */
  set isSelected(flag: boolean) {
    this.selected.set(flag);
    if (!flag) this.on.set(false);
  }

  get isOn(): boolean {
    return this.on();
  }

  set isOn(flag: boolean) {
    this.on.set(flag);
  }

  get brightness(): number | undefined {
    return this.level();
  }

  set brightness(level: number | undefined) {
    this.level.set(level);
  }
}

/** Equal for lists in which the same was chosen. */
export function describeSelections(selections: readonly PendingDeviceSelection[]): string {
  return JSON.stringify(
    selections.map(({ device, isSelected, isOn, brightness }) => [device.id, isSelected, isOn, brightness]),
  );
}
