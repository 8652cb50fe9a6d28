/*
 * Turns the choice tables of the device settings model into lists of options with translated
 * texts. Each public getter passes a name for the debug log and a table to the private list
 * method, which does all the mapping; the getters that take a model first have the models module
 * pick the table. No list is kept here, so after a change of language a caller has to ask again.
 */
import { Injectable } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { injectTranslate } from '../../ui/language/inject-translate';
import * as settings from '../models/device-settings';

const logger = getLoggerForName('DeviceSettingsService');

/** One value of a setting, in the language that was active when the list was made. */
export interface DeviceSettingOption {
  value: number;
  label: string;
  /**
   * Left out altogether, not set to undefined, when the choice has no description.
   */
  description?: string;
}

/** The values that each device setting offers. Every call makes a new list. */
@Injectable({ providedIn: 'root' })
export class DeviceSettingsService {
  /**
   * Has to be called while the service is being constructed, because Angular allows injection only
   * then; the getters use the result later.
   */
  private readonly translate = injectTranslate();

  /**
   * The getters are arrow functions held in properties, so they keep their `this` even when one is
   * passed on as a callback.
   */
  getStatusLedOptions = () => this.list('getStatusLedOptions', settings.statusLedChoices);
  getFourButtonControllerStatusLedBehavior = () =>
    this.list('getFourButtonControllerStatusLedBehavior', settings.controllerStatusLedChoices);
  /**
   * The model may be any value, also undefined; the choice of a table for it is left to
   * statusLedChoicesFor.
   */
  getStatusLEDOptionsForModelType = (model: unknown) =>
    this.list(`getStatusLEDOptionsForModelType ${model}`, settings.statusLedChoicesFor(model));

  getDimLedOptions = () => this.list('getDimLedOptions', settings.dimLedChoices);
  getFadeTimes = () => this.list('getFadeTimes', settings.fadeTimeChoices);
  getAutoShutOffTimeOptions = () => this.list('getAutoShutOffTimeOptions', settings.autoShutOffChoices);

  getVantraSmartLoadTypeLegacySelections = () =>
    this.list('getVantraSmartLoadTypeLegacySelections', settings.legacyLoadTypeChoices);
  /**
   * Shares its table with the legacy getter above, so a change to legacyLoadTypeChoices shows in
   * both lists.
   */
  getVantraSmartLoadTypeSelections = () =>
    this.list('getVantraSmartLoadTypeSelections', settings.legacyLoadTypeChoices);
  get1000WDimmerSelections = () => this.list('get1000WDimmerSelections', settings.dimmer1000WLoadTypeChoices);
  getVantraVoiceLoadTypeSelections = () =>
    this.list('getVantraVoiceLoadTypeSelections', settings.voiceDimmerLoadTypeChoices);
  getGen2DimmerTypeSelections = () => this.list('getGen2DimmerTypeSelections', settings.gen2LoadTypeChoices);
  getLoadTypeSelectionListByModel = (model: unknown) =>
    this.list(`getLoadTypeSelectionListByModel ${model}`, settings.loadTypeChoicesFor(model));

  getMotionModeOptions = () => this.list('getMotionModeOptions', settings.motionModeChoices);
  getMotionOccupancyTimeoutOptions = () =>
    this.list('getMotionOccupancyTimeoutOptions', settings.motionOccupancyTimeoutChoices);
  getMotionSensorDisabledDurationOptions = () =>
    this.list('getMotionSensorDisabledDurationOptions', settings.motionDisabledDurationChoices);
  getMotionNightModeOptions = () => this.list('getMotionNightModeOptions', settings.motionNightModeChoices);
  getMotionScheduleOptions = () => this.list('getMotionScheduleOptions', settings.motionScheduleChoices);

  /**
   * Keeps the order of the table and leaves the table itself unchanged, since map builds new
   * objects.
   */
  private list(operation: string, choices: settings.SettingChoice[]): DeviceSettingOption[] {
    logger.debug(operation);
    return choices.map(({ value, label, amount, description, descriptionParams }) => {
      const text: string = this.translate(label);
      // The amount is compared with undefined because 0 is a real amount: 0 with 'SECONDS' gives
      // '0 SECONDS', where a test for truthiness would drop the number. Spreading a missing
      // description adds no property.
      return {
        value,
        label: amount === undefined ? text : `${amount} ${text}`,
        ...(description && { description: this.translate(description, descriptionParams) }),
      };
    });
  }
}
