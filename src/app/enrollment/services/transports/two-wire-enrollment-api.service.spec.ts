import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { IotBridge } from '../../../cloud/models/iot-bridge';
import { codedError } from '../../../core/util/errors';
import { fake } from '../../../core/util/fake.testing';
import { PivotMap } from '../../../core/util/pivot-map';
import { IotBridgeManagerService } from '../../../devices/services/iot-bridge-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CompositeIotDeviceEnrollmentUtilityService } from '../device-enrollment-utility.service';
import { VantraSmartEnrollmentContextService } from '../vantra-smart-enrollment-context.service';
import { VantraSmartTwoWireEnrollmentApiService as TwoWireApi } from './two-wire-enrollment-api.service';

const node = { id: 'HARDN-Switch-00a3', bridgeId: 1, rssi: 40 };

describe('VantraSmartTwoWireEnrollmentApiService', () => {
  let api: TwoWireApi;
  let context: VantraSmartEnrollmentContextService;
  let iotBridges: PivotMap<IotBridge>;
  /** What the bridge holds, and what it will hold and report once it has taken the node in. */
  let held: string[];
  let afterwards: { held: string[]; nodeEnrollId: string };
  const manager = {
    loadManyEnrollableBridgePeripheralsById: async () => [node],
    loadEnrolledBridgePeripheralsById: async () => held.map((serial) => ({ serial })),
    addPeripheralToBridgeById: vi.fn<() => Promise<boolean>>(),
    loadById: vi.fn<() => Promise<object>>(),
  };
  const utility = { claimDevice: vi.fn() };
  const assign = () => api.vsEnrollmentAssignRemoteConnection(context.remoteConnectionList[0], context.flowEnded);

  beforeEach(async () => {
    held = ['1111_0000_00A3'];
    afterwards = { held, nodeEnrollId: 'D40E_33B7_00A3' };
    manager.addPeripheralToBridgeById.mockReset().mockImplementation(async () => !!(held = afterwards.held));
    manager.loadById.mockReset().mockImplementation(async () => afterwards);
    utility.claimDevice.mockReset();
    iotBridges = new PivotMap<IotBridge>();
    iotBridges.upsert(new IotBridge({ id: 1, name: 'Hallway Bridge' }));
    TestBed.configureTestingModule({
      providers: [
        { provide: AppSessionService, useValue: { iotBridges, residenceId: 1, loadIotBridges: async () => undefined } },
        { provide: IotBridgeManagerService, useValue: manager },
        {
          provide: CompositeIotDeviceEnrollmentUtilityService,
          useValue: fake<CompositeIotDeviceEnrollmentUtilityService>(utility),
        },
      ],
    });
    api = TestBed.inject(TwoWireApi);
    context = TestBed.inject(VantraSmartEnrollmentContextService);
    await context.reset();
    await api.loadAllEnrollableIotBridgePeripherals();
  });

  it.each([
    ['a report that holds a serial is taken whole', 'sn D40E_33B7_00A3', [], 'sn D40E_33B7_00A3'],
    [
      'else the first newcomer with the suffix',
      node.id,
      ['2222_0000_0007', '3333_0000_00A3', '4444_0000_00A3'],
      '3333_0000_00A3',
    ],
    ['and none when no newcomer has it', node.id, ['2222_0000_0007'], ''],
  ])('finds the serial: %s', async (_, nodeEnrollId, newcomers, serial) => {
    afterwards = { held: [...held, ...newcomers], nodeEnrollId };
    await assign();
    expect(context.deviceSerial).toBe(serial);
  });

  it.each([
    ['peripheral_join_failed', async () => false],
    ['bridge_disconnected', () => Promise.reject(codedError('bridge_disconnected'))],
  ])('fails with the code %s, claims nothing, and asks the bridge again on another try', async (code, answer) => {
    manager.addPeripheralToBridgeById.mockImplementationOnce(answer);
    await expect(assign()).rejects.toMatchObject({ code });
    expect(utility.claimDevice).not.toHaveBeenCalled();
    await assign();
    expect(manager.addPeripheralToBridgeById).toHaveBeenCalledTimes(2);
  });

  it('offers a node once, whatever fails after the bridge took it', async () => {
    manager.loadById.mockRejectedValueOnce(new Error('no answer'));
    utility.claimDevice.mockRejectedValueOnce(new Error('no claim'));
    await expect(assign()).rejects.toThrow('no answer');
    await expect(assign()).rejects.toThrow('no claim');
    await assign();
    expect(manager.addPeripheralToBridgeById).toHaveBeenCalledOnce();
    expect(context.deviceSerial).toBe('D40E_33B7_00A3');
  });

  it('does not offer a node again that the bridge took while its answer was lost', async () => {
    manager.addPeripheralToBridgeById.mockImplementationOnce(async () => {
      held = [...held, 'D40E_33B7_00A3'];
      throw new Error('no answer');
    });
    await expect(assign()).rejects.toThrow('no answer');
    await assign();
    expect(manager.addPeripheralToBridgeById).toHaveBeenCalledOnce();
    expect([context.deviceSerial, utility.claimDevice.mock.calls.length]).toEqual(['D40E_33B7_00A3', 1]);
  });

  it('claims nothing when the flow ended while the bridge was at work', async () => {
    manager.addPeripheralToBridgeById.mockImplementationOnce(async () => (await context.reset(), true));
    await expect(assign()).rejects.toThrow('terminated');
    expect(context.deviceSerial).toBe('');
    expect(utility.claimDevice).not.toHaveBeenCalled();
  });
});
