/*
 * Builds the lists of icons for a picker. `getIconSetByType` takes the names of a set from
 * `namesOf`, numbers them by position and asks `sourceOf` for each picture's path. Activity and
 * device sets have drawings among the app's assets, while the other sets carry bare stock icon
 * names. The entries are built anew on each call.
 */
import { inject, Injectable } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { DeviceIconName, DeviceIconState, getIconLabel } from '../../devices/models/device-icons';
import { injectTranslate } from '../language/inject-translate';
import { AssetPathService, AssetType } from './asset-path.service';

const logger = getLoggerForName('IconPickerSetManagerService');

export enum IconSetType {
  defaults = 'defaults',
  mocked = 'mocked',
  random = 'random',
  activities = 'activities',
  deviceEnrollment = 'deviceEnrollment',
}

export interface IconPickerEntry {
  /** The position in the set. */
  id: number;
  iconName: string;
  /** Missing where a stock icon of that name shows. */
  iconSource?: string;
}

/**
 * Each word is both the entry's name and its file name, so "party" needs a "party.svg" in the
 * activities folder.
 */
const activityIcons = 'good-morning goodnight all-off all-on away home party movie dinner sleep reading tv'.split(' ');

/**
 * The position becomes the entry's `id`, so inserting an icon in the middle shifts the ids of all
 * that follow.
 */
const deviceIcons: DeviceIconName[] = [
  DeviceIconName.PLUGIN,
  DeviceIconName.SWITCH,
  DeviceIconName.DIMMER,
  DeviceIconName.VOICE_DIMMER,
  DeviceIconName.FOUR_BUTTON_CONTROLLER,
  DeviceIconName.RECEPTACLE,
  DeviceIconName.BULB,
  DeviceIconName.LED_BULB,
  DeviceIconName.FLOOR_LAMP,
  DeviceIconName.ARCHITECT_LAMP,
  DeviceIconName.TABLE_LAMP,
  DeviceIconName.TORCHIERE_LAMP,
  DeviceIconName.CEILING_FAN,
  DeviceIconName.EXHAUST_FAN,
  DeviceIconName.RECESSED,
  DeviceIconName.RECESSED_GROUP,
  DeviceIconName.EYEBALL_LIGHT,
  DeviceIconName.CHANDELIER,
  DeviceIconName.ENTRYWAY_LIGHT,
  DeviceIconName.TRACK_LIGHTS,
  DeviceIconName.PENDANT,
  DeviceIconName.FLUSH_MOUNT,
  DeviceIconName.UPLIGHT,
  DeviceIconName.VANITY,
  DeviceIconName.SCONCE_INDOOR,
  DeviceIconName.SCONCE_OUTDOOR,
  DeviceIconName.CABINET,
  DeviceIconName.FIREPLACE,
  DeviceIconName.OUTDOOR_LAMP,
  DeviceIconName.FLOOD_SINGLE,
  DeviceIconName.FLOOD_DOUBLE,
  DeviceIconName.WALKWAY_LIGHTS,
  DeviceIconName.STRING_LIGHTS,
  DeviceIconName.FOUNTAIN,
  DeviceIconName.POOL,
  DeviceIconName.GARAGE,
  DeviceIconName.GATE,
  DeviceIconName.STRAIGHTENER,
  DeviceIconName.COFFEE,
  DeviceIconName.TREE,
  DeviceIconName.CHRISTMAS_LIGHTS,
];

const stockIcons = 'add send bulb aperture flash flashlight sunny contrast thunderstorm'.split(' ');
const demoSetSize = 16;

/** The icons that a person can choose from, in the order in which they show. */
@Injectable({ providedIn: 'root' })
export class IconPickerSetManagerService {
  private readonly assets = inject(AssetPathService);
  private readonly translate = injectTranslate();

  getIconSetByType(setType: string): IconPickerEntry[] {
    logger.warn('getIconSetByType(): ', setType);
    return this.namesOf(setType).map((iconName, id) => ({
      id,
      iconName,
      iconSource: this.sourceOf(setType, iconName),
    }));
  }

  labelOf({ iconName }: IconPickerEntry): string {
    return getIconLabel(iconName, this.translate);
  }

  /**
   * The first two sets return the shared arrays themselves, so callers must not change them. Any
   * type without a branch of its own, `defaults` and `mocked` included, gives sixteen times
   * "help".
   */
  private namesOf(setType: string): string[] {
    if (setType === IconSetType.activities) return activityIcons;
    if (setType === IconSetType.deviceEnrollment) return deviceIcons;
    return Array.from({ length: demoSetSize }, () =>
      setType === IconSetType.random ? stockIcons[Math.floor(Math.random() * stockIcons.length)] : 'help',
    );
  }

  /**
   * Undefined tells the picker to show the stock icon of that name.
   */
  private sourceOf(setType: string, iconName: string): string | undefined {
    if (setType === IconSetType.activities) return this.assets.getAbsolutePath(AssetType.activities, `${iconName}.svg`);
    if (setType !== IconSetType.deviceEnrollment) return undefined;
    // Device icons have one drawing per state, and the picker shows the outline.
    return this.assets.getDynamicIconAbsolutePath(iconName, DeviceIconState.OUTLINE);
  }
}
