/*
 * Checks the model table through its exported functions. Each family test runs over all switch
 * codes and has to pick exactly the listed ones, so a model that is added to or dropped from a
 * family by mistake shows up. Successors and display names are checked on samples.
 */
import { describe, expect, it } from 'vitest';
import { toEnglish } from '../../ui/language/english.testing';
import * as models from './device-models';

/**
 * In the order of the enum. The expected lists below must keep this order too, because filtering
 * does and the results are compared as joined text.
 */
const codes = [
  'QVD01 QFN01 QFN02 QDM01 QDM02 QDM03 QDM04 QDM05 QDM06 QMS01 QSW01 QSW02 QSW03 QSW04',
  'QPM01 QPM02 QPD01 QPD02 QPS01 QBC01 QBC02 QRC01 QRC02',
]
  .join(' ')
  .split(' ');

describe('model families', () => {
  it.each<[keyof typeof models, string]>([
    ['isDimmableModel', 'QVD01 QFN01 QFN02 QDM01 QDM02 QDM03 QDM04 QDM05 QDM06 QMS01 QPD01 QPD02'],
    ['isFanSpeedControllerModel', 'QFN01 QFN02'],
    ['isPlugModel', 'QPM01 QPM02 QPD01 QPD02 QPS01'],
    ['isPlugDimmerModel', 'QPD01 QPD02'],
    ['isFourButtonControllerModel', 'QBC01 QBC02'],
    ['isGen2Model', 'QFN02 QDM02 QMS01 QSW02 QPM02 QPD02 QRC02'],
    ['isTwoWireModel', 'QDM04 QSW04'],
    ['isVoiceDimmerModel', 'QVD01'],
    ['isMotionSensorModel', 'QMS01'],
    ['isWifiModel', 'QFN01 QDM01 QDM05 QSW01 QPM01 QPD01 QPS01 QBC01 QBC02 QRC01'],
    ['isCloudOtaModel', 'QVD01 QFN02 QDM02 QDM04 QMS01 QSW02 QSW04 QPM02 QPD02 QRC02'],
    ['hasGenerationVariant', 'QFN01 QDM01 QDM05 QSW01 QPM01 QPD01 QRC01'],
    ['hasHomeKitGenerationVariant', 'QDM01 QDM05 QSW01'],
    ['showsRawFirmwareVersion', 'QFN01 QDM01 QDM05 QSW01 QPD01 QPS01'],
    ['isKnownIotSwitchModelType', codes.join(' ')],
  ])('%s', (name, expected) => {
    const test = models[name] as (model: unknown) => boolean;
    expect(codes.filter(test).join(' ')).toBe(expected);
    // None of these may belong to a family. "qdm01" shows that case counts, "constructor" that
    // names every object inherits aren't found, and the bridge and the metering accessory are in
    // the table but without families.
    expect([undefined, null, '', 'UNKNOWN', 'QBR01', 'QMA01', 'qdm01', 'constructor'].filter(test)).toEqual([]);
  });
});

it('names the models that replace an older one', () => {
  // QDM01 and QDM05 share one successor, and QPS01 has none.
  expect(['QDM01', 'QDM05', 'QSW01', 'QPS01'].map(models.getGen2ModelType)).toEqual([
    'QDM02',
    'QDM02',
    'QSW02',
    'UNKNOWN',
  ]);
  expect(['QDM01', 'QDM05', 'QSW01'].map(models.getTwoWireModelType)).toEqual(['QDM04', 'UNKNOWN', 'QSW04']);
});

it('names every kind of device', () => {
  expect(
    ['QBR01', 'QMA01', 'QSW01', 'QSW02', 'QBC02', 'QMS01', undefined].map((model) =>
      toEnglish(models.getDeviceTypeDisplayName(model)),
    ),
  ).toEqual([
    'Wi-Fi Bridge',
    'Load Center (HSMMA)',
    'Switch',
    'Device',
    '4 Button Controller',
    'Motion Sensing Dimmer',
    'Device',
  ]);
});
