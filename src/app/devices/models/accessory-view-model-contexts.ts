/*
 * Presents a bridge's and a metering accessory's record to their settings pages through one common
 * set of properties. The interfaces supply the types and the loop at the end defines the
 * properties on both classes, so a new property needs a line in each place.
 */
import type { IotBridge } from '../../cloud/models/iot-bridge';
import type { IotMma } from '../../cloud/models/iot-mma';
import { defineViewProperties, ModelViewContext } from '../../core/util/model-view-context';
import { parseSemanticVersion } from '../../core/util/semver';

/** What the settings pages of a bridge and of a metering accessory show alike. */
interface AccessoryView {
  readonly id: number;
  name: string;
  readonly model?: string;
  readonly serial?: string;
  readonly mac?: string;
  readonly version?: string;
  readonly localIP?: string;
  readonly connected?: boolean;
}

/**
 * Merges with the class of the same name, which thereby has the members for the compiler without
 * declaring fields.
 */
export interface IotBridgeViewModelContext extends AccessoryView {}
export class IotBridgeViewModelContext extends ModelViewContext<IotBridge> {
  get displayedVersion(): string {
    return parseSemanticVersion(this.version);
  }
}

export interface IotMmaViewModelContext extends AccessoryView {}
export class IotMmaViewModelContext extends ModelViewContext<IotMma> {
  get displayedVersion(): string | undefined {
    // Shown as it stands, without the parsing a bridge's version gets, and undefined when there is
    // none.
    return this.version;
  }
}

for (const view of [IotBridgeViewModelContext, IotMmaViewModelContext]) {
  defineViewProperties(view, {
    id: {},
    name: {},
    model: {},
    serial: {},
    mac: {},
    version: {},
    localIP: {},
    connected: {},
  });
}
