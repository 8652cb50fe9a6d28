/*
 * Checks what the switch manager writes to the cloud, how it counts devices and which firmware it
 * offers. The real manager runs against a fake API, session, storage and firmware lookup. Tests of
 * changes compare the attributes collected in sent; the others look at what the manager returns.
 * The session object outlives the single test, so its switches are cleared before each one.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { beforeEach, describe, expect, it } from 'vitest';
import { Firmware } from '../../cloud/models/firmware';
import { IotButton } from '../../cloud/models/iot-button';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { IotSwitchApi } from '../../cloud/services';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { SerializationTransportContext } from '../../core/util/serialization';
import { DeviceFirmwareMetadataService } from '../../firmware/services/device-firmware-metadata.service';
import { AppSessionService } from '../../session/app-session.service';
import { IotSwitchManagerService } from './iot-switch-manager.service';

describe('IotSwitchManagerService', () => {
  let manager: IotSwitchManagerService;
  let sent: unknown[];
  const session = { iotSwitches: new PivotMap<IotSwitch>(), iotButtons: new PivotMap<IotButton>() };

  beforeEach(() => {
    sent = [];
    session.iotSwitches.clear();
    const api = {
      // Notes the changes as soon as it is called and answers with them plus the id, so the
      // manager gets a record back without a server.
      patchAttributes: (id: number, changes: object) => {
        sent.push(changes);
        return of({ id, ...changes });
      },
      updateByIdIotButtons: (_: number, id: number, changes: object) => of({ ...changes, id }),
    };
    // Finds nothing under any key and keeps nothing, so no stored data can reach a test.
    const transport = { getItem: async () => null, setItem: async () => null, remove: async () => null };
    const fakes: [unknown, object][] = [
      [IotSwitchApi, api],
      [AppSessionService, session],
      [
        NativeStorageService,
        fake<NativeStorageService>({ serializationContext: new SerializationTransportContext(transport) }),
      ],
      [
        DeviceFirmwareMetadataService,
        fake<DeviceFirmwareMetadataService>({
          // Of the firmware cases below, only the old device at 1.5.46 is offered this version;
          // the others go by their own downloaded field.
          getFirmwareMetadataForIotSwitch: async () => fake<Firmware>({ version: '1.5.47' }),
        }),
      ],
    ];
    // Has to come before the inject below, because the manager asks for these providers while it
    // is being constructed.
    TestBed.configureTestingModule({ providers: fakes.map(([provide, useValue]) => ({ provide, useValue })) });
    manager = TestBed.inject(IotSwitchManagerService);
  });

  // Has neither power nor connected, which the toggle and firmware tests rely on.
  const device = { id: 7 } as IotSwitch;

  // The changes are wrapped in functions because this table is built while the tests are being
  // collected, before beforeEach has set manager.
  it.each<[string, () => Promise<unknown>, object]>([
    ['an unknown power is off', () => manager.setPowerState(7, 'on'), { power: 'OFF' }],
    ['a device without power turns on', () => manager.toggleState(device), { power: 'ON' }],
    ['level 0 turns off', () => manager.updateBrightnessWithPowerChange(7, 0), { brightness: 0, power: 'OFF' }],
    ['level 1 turns on', () => manager.updateBrightnessWithPowerChange(7, 1), { brightness: 1, power: 'ON' }],
    ['blinking takes 3 seconds', () => manager.identifyDevice(device, 2.5), { identify: 3 }],
    ['looking for firmware', () => manager.forceFirmwareCheckById(7), { apply_ota: 1 }],
    ['installing firmware', () => manager.triggerHardbModelUpdate(device), { apply_ota: 2 }],
  ])('%s', async (_, change, attributes) => {
    await change();
    // Comparing the whole list also proves that there was a single write and that it carried no
    // further attributes.
    expect(sent).toEqual([attributes]);
  });

  it('counts devices as on, off or offline; controllers only as offline', () => {
    // Row by row: on, offline, off, an online controller that counts nowhere, and an offline
    // controller. That makes 1 on, 1 off and 2 offline out of five.
    const rows = [
      { power: 'ON', connected: true },
      { power: 'ON' },
      { power: 'OFF', connected: true },
      { power: 'ON', connected: true, model: 'QBC01' },
      { connected: false, model: 'QBC02' },
    ];
    // The index starts at 0, so the ids run from 1 to 5 and no two rows share one.
    session.iotSwitches.upsertMany(rows.map((row, id) => ({ ...row, id: id + 1 }) as IotSwitch));
    expect([
      manager.getPoweredOnIotSwitchesCount(),
      manager.getPoweredOffIotSwitchesCount(),
      manager.getDisconnectedIotSwitchesCount(),
    ]).toEqual([1, 1, 2]);
  });

  it.each([
    ['an old device asks the cloud', { model: 'QSW01', version: '1.5.46' }, false, '1.5.47'],
    ['a newer one holds its next firmware', { model: 'QSW01', version: '1.5.47', downloaded: '1.6' }, true, '1.6.0'],
    ['a fourth number counts', { model: 'QVD01', version: '1.0.1.73', downloaded: '1.0.1.80' }, true, '1.0.1.80'],
    ['the same version is no update', { model: 'QSW02', version: '2.0.1', downloaded: '2.0.1' }, true, ''],
    ['nothing downloaded', { model: 'QSW02', version: '2.0.1' }, true, ''],
  ])('%s', async (_, record, isCloudOtaEnabled, updateVersion) => {
    // The record is laid over the device with id 7. No row sets connected, and the context must
    // then report false.
    const context = await manager.parseIotSwitchUpdateInfo({ ...device, ...record });
    expect([context.isCloudOtaEnabled, context.updateVersion, context.isConnected]).toEqual([
      isCloudOtaEnabled,
      updateVersion,
      false,
    ]);
  });
});
