/*
 * Describes the model changes that plugin events carry and offers stream operators to pick among
 * them. `mapToHomeKitModelChanges` goes first, turning events into single changes; the filters by
 * name, id and action then work on those and can be chained. The `create` functions build the same
 * shapes in code.
 */
import { filter } from 'rxjs';
import { splitMap } from '../../core/util/streams';

/** How the plugin names the kinds of records in its events. */
export enum HMSerializedModelName {
  accessory = 'accessory',
  accessoryProfile = 'accessoryProfile',
  actionSet = 'actionSet',
  characteristic = 'characteristic',
  home = 'home',
  room = 'room',
  service = 'service',
  serviceGroup = 'serviceGroup',
  trigger = 'trigger',
  user = 'user',
  zone = 'zone',
}

export enum HMModelChangeActionType {
  saved = 'saved',
  deleted = 'deleted',
}

/** Who told the plugin of a change. It travels with the event; nothing depends on it. */
export enum HMStateChangeEventType {
  homeManager = 'homeManager',
  home = 'home',
  accessory = 'accessory',
}

export interface HomeKitModelStateChange {
  modelName: HMSerializedModelName;
  modelId?: string;
  action: HMModelChangeActionType;
  /** The id and the fields that changed. */
  value?: { id?: string; [field: string]: unknown };
}

export interface HomeKitPluginApiStateChangeEvent {
  type: HMStateChangeEventType;
  data: Record<string, unknown>;
  /** In the order to apply. */
  changes?: HomeKitModelStateChange[];
}

export function createHomeKitModelStateChange(
  modelName: HMSerializedModelName,
  value: HomeKitModelStateChange['value'],
  action = HMModelChangeActionType.saved,
): HomeKitModelStateChange {
  // `modelId` is copied from the value, so a change made without a value or an id has none, and a
  // filter for a given id passes it over.
  return { modelName, modelId: value?.id, action, value };
}

export function createHomeKitPluginApiStateChangeEvent(
  type: HMStateChangeEventType,
  changes: HomeKitModelStateChange[] = [],
  data: Record<string, unknown> = {},
): HomeKitPluginApiStateChangeEvent {
  return { type, data, changes };
}

export function changesOf(event: HomeKitPluginApiStateChangeEvent | undefined): HomeKitModelStateChange[] {
  // A missing event, or `changes` that is not an array, counts as no changes.
  return Array.isArray(event?.changes) ? event.changes : [];
}

export const mapToHomeKitModelChanges = () => splitMap(changesOf);

/**
 * Fixes the field first and takes the value later:
 * `filterModelStateChangeEventByName(HMSerializedModelName.room)` lets through the changes whose
 * `modelName` is `'room'`. The comparison is strict, and the `!!change` test drops empty entries
 * before a field is read from them.
 */
const filterBy =
  <Field extends keyof HomeKitModelStateChange>(field: Field) =>
  (value: HomeKitModelStateChange[Field]) =>
    filter((change: HomeKitModelStateChange) => !!change && change[field] === value);

export const filterModelStateChangeEventByName = filterBy('modelName');
export const filterModelStateChangeEventById = filterBy('modelId');
export const filterModelStateChangeEventByAction = filterBy('action');
