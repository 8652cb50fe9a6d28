/*
 * Checks the option lists of DeviceSettingsService against the real choice tables, with only the
 * translator replaced. The replacement echoes its key, so the expected labels are translation keys
 * and the tests do not depend on any language. Since arrays are compared, the order of the options
 * is pinned as well as their values.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { beforeEach, describe, expect, it } from 'vitest';
import { fake } from '../../core/util/fake.testing';
import { DeviceSettingsService } from './device-settings.service';

describe('DeviceSettingsService', () => {
  let settings: DeviceSettingsService;

  beforeEach(() => {
    // With parameters the result is the key, a space and their JSON, so an assertion sees the
    // parameter's name too: 'second' goes with the singular key and 'seconds' with the plural one.
    const instant = (key: string, params?: object) => (params ? `${key} ${JSON.stringify(params)}` : key);
    TestBed.configureTestingModule({
      providers: [{ provide: TranslateService, useValue: fake<TranslateService>({ instant }) }],
    });
    settings = TestBed.inject(DeviceSettingsService);
  });

  // The same values in another order count as a different list. The last row pins what a missing
  // model gets: the list that QDM01 has.
  it.each([
    ['QDM01', [0, 2, 1]],
    ['QDM05', [0, 2, 1, 3]],
    ['QVD01', [0, 1, 2, 5]],
    ['QPD01', [0, 2, 1]],
    ['QPD02', [0, 1, 2, 5]],
    ['QDM02', [0, 1, 2, 5, 4]],
    ['QMS01', [0, 1, 2, 5, 4]],
    [undefined, [0, 2, 1]],
  ])('offers the bulbs of a %s', (model, values) =>
    expect(settings.getLoadTypeSelectionListByModel(model).map((option) => option.value)).toEqual(values),
  );

  it('offers two status LED modes for a controller without load, three for the rest', () => {
    const values = (model: string) => settings.getStatusLEDOptionsForModelType(model).map((option) => option.value);
    expect([values('QBC01'), values('QBC02')]).toEqual([
      [0, 253],
      [0, 254, 255],
    ]);
  });

  it('words seconds in the singular and the plural', () => {
    expect(settings.getDimLedOptions().slice(0, 3)).toEqual([
      { value: 0, label: 'ALWAYS_OFF', description: 'LED_BAR_ALWAYS_OFF' },
      { value: 1, label: '1 SECOND', description: 'LED_STAYS_ON_FOR_SECOND {"second":1}' },
      { value: 2, label: '2 SECONDS', description: 'LED_STAYS_ON_FOR_SECONDS {"seconds":2}' },
    ]);
    // Zero takes the plural, '0 SECONDS'; only '1' goes without the S.
    expect(settings.getFadeTimes().map((option) => option.label)).toEqual(
      ['0', '1', '2', '3', '5', '10', '15', '25'].map((amount) => `${amount} SECOND${amount === '1' ? '' : 'S'}`),
    );
  });

  it('lists times from short to long', () => {
    const hours = Array.from({ length: 12 }, (_, index) => index + 1);
    // These values are seconds: the hours run from 3600 to 12 * 3600 = 43200.
    expect(settings.getAutoShutOffTimeOptions().map((option) => option.value)).toEqual(
      [0, 60, 300, 600, 900, 1800].concat(hours.map((hour) => hour * 3600)),
    );
    const durations = settings.getMotionSensorDisabledDurationOptions();
    // These values are minutes: the hours run from 60 to 720, and a full day, 1440, closes the
    // list.
    expect(durations.map((option) => option.value)).toEqual(
      [0, 1, 5, 10, 15, 30].concat(
        hours.map((hour) => hour * 60),
        1440,
      ),
    );
    expect([durations[0].label, durations.at(-1)?.label]).toEqual(['PERMANENTLY_DISABLED', 'TWENTY_FOUR_HOURS']);
  });
});
