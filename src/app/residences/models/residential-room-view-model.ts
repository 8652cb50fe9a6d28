/*
 * Presents a room record to its card and offers its power both as a stored state and as a boolean.
 * The switch on the card can bind to `isOn`, whose writes go through `power`.
 */
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import { defineViewProperties, ModelViewContext } from '../../core/util/model-view-context';
import { fromBoolean, isOn, OnOffState, sanitizeOnOffState } from '../../devices/models/on-off-state';

/**
 * Merges with the class of the same name, which gives the class typed properties without declaring
 * fields.
 */
export interface ResidentialRoomViewModel {
  readonly id: number;
  name: string;
  power: OnOffState;
}

/** A room as its card shows it. Writing changes the record and nothing else. */
export class ResidentialRoomViewModel extends ModelViewContext<ResidentialRoom> {
  get isOn(): boolean {
    return isOn(this.power);
  }

  set isOn(flag: boolean) {
    this.power = fromBoolean(flag);
  }
}

defineViewProperties(ResidentialRoomViewModel, { id: {}, name: {}, power: { store: sanitizeOnOffState } });
