import { TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ResidenceApi } from '../../cloud/services';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { sleep } from '../../core/util/async';
import { fake } from '../../core/util/fake.testing';
import { liveRecord } from '../../core/util/live-record';
import { SerializationTransportContext } from '../../core/util/serialization';
import { IotBridgeManagerService } from '../../devices/services/iot-bridge-manager.service';
import { IotMmaManagerService } from '../../devices/services/iot-mma-manager.service';
import { IotSwitchManagerService } from '../../devices/services/iot-switch-manager.service';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { FirmwareUpdateContext, FirmwareVersionContext } from '../models/firmware-update';
import { SystemFirmwareUpdateService } from './system-firmware-update.service';

const newSwitch = (id: number) =>
  liveRecord({ id, isInHome: true, connected: true, version: '1.0.0', offer: '2.0.0', isBusy: false, lookUpMs: 0 });
type Switch = ReturnType<typeof newSwitch>;

describe('SystemFirmwareUpdateService', () => {
  let service: SystemFirmwareUpdateService;
  let session: { personId: number; residenceId: number };
  let switches: Switch[];
  let checked: number[];

  const triggerHardbModelUpdate = vi.fn(async () => undefined);

  const schemaOf = (modelName: string, devices: () => Switch[]) => ({
    getHardbModelName: () => modelName,
    getAllHardbModels: devices,
    hardbModelHasActiveUpdate: (device: Switch) => device.isBusy,
    loadAllHardbModels: async () => undefined,
    triggerHardbModelUpdate,
    forceHardbModelFirmwareCheck: async ({ id }: Switch) => {
      checked.push(id);
      if (id === 1) throw 'refused';
    },
    parseHardbModelUpdateContext: async (device: Switch) => {
      const versionContext = FirmwareVersionContext.fromIotSwitch(device, device.offer);
      if (device.lookUpMs) await sleep(device.lookUpMs);
      const isConnectedDelegate = () => device.connected;
      return new FirmwareUpdateContext({
        device,
        modelId: device.id,
        modelName,
        isCloudOtaEnabled: true,
        isConnectedDelegate,
        versionContext,
      });
    },
  });

  beforeEach(async () => {
    vi.useFakeTimers();
    session = liveRecord({ personId: 1, residenceId: 1, onResidenceComponents: NEVER });
    [switches, checked] = [[newSwitch(1)], []];
    const transport = { getItem: async () => null, setItem: async () => null, remove: async () => null };
    const fakes: [unknown, object][] = [
      [AppSessionService, session],
      [ResidenceApi, {}],
      [
        NativeStorageService,
        fake<NativeStorageService>({ serializationContext: new SerializationTransportContext(transport) }),
      ],
      [IotSwitchManagerService, schemaOf('IotSwitch', () => switches.filter(({ isInHome }) => isInHome))],
      [IotBridgeManagerService, schemaOf('IotBridge', () => [])],
      [IotMmaManagerService, schemaOf('IotMma', () => [])],
      [LoadCenterManagerService, schemaOf('ResidentialBreakerPanel', () => [])],
    ];
    TestBed.configureTestingModule({ providers: fakes.map(([provide, useValue]) => ({ provide, useValue })) });
    service = TestBed.inject(SystemFirmwareUpdateService);
    await service.loadUpdatableDevices();
  });
  afterEach(() => vi.useRealTimers());

  it.each<[string, Partial<Switch>[], number, boolean]>([
    ['lasts while it restarts', [{ isBusy: true }, { isBusy: false, connected: false }], 599_999, true],
    ['ends with the new version', [{ version: '2.0.0' }], 0, false],
    ['ends when the device gives up', [{ isBusy: true }, { isBusy: false }], 0, false],
    ['ends after ten minutes', [{ connected: false }], 600_000, false],
  ])('an update %s', async (_, changes, ms, isUpdating) => {
    await service.triggerAllAutoUpdates();
    for (const change of changes) {
      Object.assign(switches[0], change);
      TestBed.tick();
    }
    vi.advanceTimersByTime(ms);
    expect(service.unfinishedDeviceList.some((context) => service.isUpdating(context))).toBe(isUpdating);
  });

  it.each([
    ['counts when the device is updating', true, undefined, true],
    ['fails when it is not', false, undefined, false],
    ['fails when the cloud has refused it', true, { status: 422 }, false],
  ])('a start without an answer %s', async (_, isBusy, error, hasStarted) => {
    triggerHardbModelUpdate.mockRejectedValueOnce(error);
    switches[0].isBusy = isBusy;
    const start = service.triggerDeviceUpdateForContext(service.updatableDeviceList[0]);
    expect(await start.catch(() => false)).toBe(hasStarted);
  });

  it('keeps a device listed through its restart when only its report told of the update', () => {
    const isListedAfter = (change: Partial<Switch>) => {
      Object.assign(switches[0], change);
      TestBed.tick();
      return service.unfinishedDeviceList.length > 0;
    };
    const changes = [{ isBusy: true }, { connected: false }, { connected: true, isBusy: false, version: '2.0.0' }];
    expect(changes.map(isListedAfter)).toEqual([true, true, false]);
  });

  it('keeps the list that was begun last', async () => {
    switches[0].lookUpMs = 100;
    const first = service.loadUpdatableDevices();
    await vi.advanceTimersByTimeAsync(0);
    Object.assign(switches[0], { lookUpMs: 0, offer: '3.0.0' });
    await Promise.all([first, service.loadUpdatableDevices(), vi.advanceTimersByTimeAsync(100)]);
    expect(service.updatableDeviceList.map(({ updateVersion }) => updateVersion)).toEqual(['3.0.0']);
  });

  it('follows devices that join the home or leave it', async () => {
    const countWhen = async (isInHome: boolean) => {
      switches[0].isInHome = isInHome;
      TestBed.tick();
      await vi.advanceTimersByTimeAsync(0);
      return service.updatableDeviceCount;
    };
    expect([await countWhen(true), await countWhen(false), await countWhen(true)]).toEqual([1, 0, 1]);
  });

  it.each([{ residenceId: 2 }, { personId: 2 }])('has nothing to update after the change %j', async (change) => {
    Object.assign(session, change);
    expect((await service.triggerAllAutoUpdates()).startedCount).toBe(0);
  });

  it('asks all idle devices of the home although one refuses, and then stores no time', async () => {
    switches = [1, 2, 3, 4, 5, 6, 7, 8, 9].map(newSwitch);
    switches[1].isBusy = true;
    await expect(service.forceCheckAllDevicesForUpdates()).rejects.toBe('refused');
    expect([checked, service.hasRunForceCheckForAllDevices]).toEqual([[1, 3, 4, 5, 6, 7, 8, 9], false]);
  });
});
