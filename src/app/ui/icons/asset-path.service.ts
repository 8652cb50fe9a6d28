/*
 * Builds paths to the app's assets from a type, a file name, an icon state or a device model. The
 * paths for types, icons and illustrations all go through `getAbsolutePathForType`, which puts the
 * build's base path before a folder from a fixed table. Device models are first mapped to a kind
 * of picture, whose name becomes part of the file name. An unknown type leads to a warning and an
 * empty folder, not to an exception.
 */
import { Injectable } from '@angular/core';
import { buildEnvironment } from '../../../environments/build';
import { getLoggerForName } from '../../core/util/logging';
import { IotBridgeModelType, IotMmaModelType, IotSwitchModelType as Model } from '../../devices/models/device-models';

const logger = getLoggerForName('AssetPathService');

export enum AssetType {
  img = 'img',
  font = 'font',
  translation = 'translation',
  icon = 'icon',
  logo = 'logo',
  pro = 'pro',
  illustrations = 'illustrations',
  activities = 'activities',
  appStoreBadge = 'appStoreBadge',
  enrollmentIllustration = 'enrollmentIllustration',
}

/**
 * The `Record` type makes the compiler demand a folder for each `AssetType`. Each value starts
 * with a slash, because it is appended to the base path without a separator.
 */
const folders: Record<AssetType, string> = {
  img: '/img',
  font: '/fonts',
  translation: '/i18n',
  icon: '/img/icons',
  logo: '/img/logo',
  pro: '/img/pro',
  illustrations: '/img/illustrations',
  activities: '/img/activities',
  appStoreBadge: '/img/store-badges',
  enrollmentIllustration: '/img/illustrations/enrollment',
};

/** Device kinds that show themselves flashing in a picture of their own while they are added. */
export enum EnrollmentIllustrationType {
  PLUGIN = 'plugin',
  FOUR_BUTTON = '4btn',
  VOICE_DIMMER = 'voice-dimmer',
  RECEPTACLE = 'receptacle',
  FAN_SPEED = 'fan-speed',
  SWITCH = 'switch',
  BRIDGE = 'bridge',
  BREAKER = 'breaker',
}

const Kind = EnrollmentIllustrationType;
/**
 * Keys from three enums share this map, so their values must differ: a later entry with an equal
 * key would replace the earlier one.
 */
const illustrationKinds = new Map<unknown, EnrollmentIllustrationType>([
  [IotBridgeModelType.STANDARD, Kind.BRIDGE],
  [IotMmaModelType.STANDARD, Kind.BREAKER],
  [Model.PLUG_MINI, Kind.PLUGIN],
  [Model.PLUG_MINI_GEN2, Kind.PLUGIN],
  [Model.PLUG_DIMMER, Kind.PLUGIN],
  [Model.PLUG_DIMMER_GEN2, Kind.PLUGIN],
  [Model.PLUG_SWITCH, Kind.PLUGIN],
  [Model.FOUR_BUTTON_CONTROLLER_WITH_LOAD, Kind.FOUR_BUTTON],
  [Model.FOUR_BUTTON_CONTROLLER_WITHOUT_LOAD, Kind.FOUR_BUTTON],
  [Model.VOICE_DIMMER, Kind.VOICE_DIMMER],
  [Model.RECEPTACLE, Kind.RECEPTACLE],
  [Model.RECEPTACLE_GEN2, Kind.RECEPTACLE],
  [Model.FAN_4SPEED, Kind.FAN_SPEED],
  [Model.FAN_4SPEED_GEN2, Kind.FAN_SPEED],
]);

/** Knows the folders and file names of the app's pictures. It never looks whether a file exists. */
@Injectable({ providedIn: 'root' })
export class AssetPathService {
  get baseAssetPath(): string {
    return `${buildEnvironment.base_href}/assets`;
  }
  get iconPath(): string {
    return this.getAbsolutePathForType(AssetType.icon);
  }
  get illustrationPath(): string {
    return this.getAbsolutePathForType(AssetType.illustrations);
  }
  get enrollmentIllustrationPath(): string {
    return this.getAbsolutePathForType(AssetType.enrollmentIllustration);
  }

  /** Lower-case endings only: "photo.PNG" has none. */
  static parseFileExtension(name: unknown): string {
    // Null and undefined count as an empty name. Only the last ending is taken, so "a.tar.gz"
    // gives "gz", without its dot.
    return /\.([a-z]+)$/.exec(String(name ?? ''))?.[1] ?? '';
  }

  static hasFileExtension(name: unknown): boolean {
    return AssetPathService.parseFileExtension(name) !== '';
  }

  /**
   * Pass the extension without a dot: "fan" and "svg" give "fan.svg", while "fan.png" stays as it
   * is.
   */
  static optAppendExtension(name: string, extension: string): string {
    return AssetPathService.hasFileExtension(name) ? name : `${name}.${extension}`;
  }

  /**
   * A model without an entry, or none at all, gets the switch picture.
   */
  static getEnrollmentIllustrationTypeForModelType(modelType: unknown): EnrollmentIllustrationType {
    return illustrationKinds.get(modelType) ?? EnrollmentIllustrationType.SWITCH;
  }

  getAbsoluteIconPath(file: string): string {
    return `${this.iconPath}/${file}`;
  }

  getAbsoluteIllustrationPath(file: string): string {
    return `${this.illustrationPath}/${file}`;
  }

  getDynamicIconRelativePath(iconName: string, state: string): string {
    // The folder carries no state, so all states of an icon lie side by side. The name keeps its
    // case, which matters where file names are case-sensitive.
    return `icon-${iconName}/icon-${iconName}-${state.toLowerCase()}.svg`;
  }

  getDynamicIconAbsolutePath(iconName: string, state: string): string {
    return this.getAbsoluteIconPath(this.getDynamicIconRelativePath(iconName, state));
  }

  getEnrollmentIllustrationPath(kind: string): string {
    return `${this.enrollmentIllustrationPath}/flashing-LED-${kind}.svg`;
  }

  getEnrollmentIllustrationPathByModelType(modelType: unknown): string {
    return this.getEnrollmentIllustrationPath(AssetPathService.getEnrollmentIllustrationTypeForModelType(modelType));
  }

  getAbsolutePathForType(assetType: string): string {
    // Checks own keys only, or a type such as "toString" would find an inherited function instead
    // of a folder.
    if (Object.hasOwn(folders, assetType)) return this.baseAssetPath + folders[assetType as AssetType];
    logger.warn('WARNING: unknown asset type -> ', assetType);
    return '';
  }

  getAbsolutePath(assetType: string, file: string): string {
    const folder = this.getAbsolutePathForType(assetType);
    // A known type never gives an empty folder, so empty means unknown here. The file name then
    // goes back unchanged, after a second warning that names it.
    if (folder) return `${folder}/${file}`;
    logger.warn(`WARNING: failed to get base path for asset "${file}"`);
    return file;
  }
}
