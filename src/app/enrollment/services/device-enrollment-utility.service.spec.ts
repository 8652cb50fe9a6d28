/*
 * Runs the join, the claim and the record changes of the enrollment utility against mocked network
 * and cloud calls. The setUp function readies the context, the target and the chosen network, and
 * its join runs the whole sequence and collects the steps. Timers are faked, so the one-second
 * network join and the pauses between claim tries cost no real time. The tests bend context flags
 * and mock replies, then compare steps, error codes and outgoing calls.
 */
import { TestBed } from '@angular/core/testing';
import { lastValueFrom, of, throwError, toArray } from 'rxjs';
import { sleep } from '../../core/util/async';
import { WiFiNetworkInfo } from '../../device-link/wifi/wifi-network-info';
import { WifiNetworkSelectionService } from '../../device-link/wifi/wifi-network-selection.service';
import { MockEnrollmentCloudService } from '../mocks/mock-enrollment-cloud.service';
import { DeviceRegistrationApiType, VantraSmartEnrollmentApiType as Api } from '../models/enrollment-types';
import { WifiJoinProcessStep } from '../models/join-process';
import { CompositeIotDeviceEnrollmentUtilityService } from './device-enrollment-utility.service';
import { deviceId, outcomeOf, restoreTimersAndMocks, serial, setUpEnrollment } from './enrollment.testing';
import { EnrollmentTargetApi } from './transports/enrollment-target-api';

beforeEach(() => void vi.useFakeTimers());
afterEach(restoreTimersAndMocks);

async function setUp(targetApiType = Api.VANTRA_SMART_BLE_GEN_2) {
  const world = setUpEnrollment();
  const utility = TestBed.inject(CompositeIotDeviceEnrollmentUtilityService);
  const joinNetwork = vi.fn(() => sleep(1000));
  await world.context.reset();
  Object.assign(world.context, { targetApiType, deviceSerial: serial });
  // Without takesRegistrationKey its default of true applies, so a key is chosen; without
  // vsEnrollmentConfirmRemoteConnection the join skips that confirmation.
  const target = {
    vsEnrollmentAssignRemoteConnection: joinNetwork,
  } as Partial<EnrollmentTargetApi> as EnrollmentTargetApi;
  // Comes after the context is filled, because it reads the kind of device from targetApiType, and
  // before the network is selected, because it clears the network cache.
  utility.reset({ target });
  await TestBed.inject(WifiNetworkSelectionService).selectNetwork(
    new WiFiNetworkInfo({ ssid: 'Home', remembersPassword: true }),
  );
  const join = (left?: AbortSignal) => lastValueFrom(utility.performBlockingJoinActions(left).pipe(toArray()));
  return { ...world, utility, target, joinNetwork, join };
}

describe('a join', () => {
  // The columns are skipWifiCredentialsForJoinProcedure, mayHaveKeptFormerNetwork and the expected
  // number of saves: either flag alone prevents the save.
  it.each([
    ['stores the password', false, false, 1],
    ['leaves the passwords alone when the device keeps its network', true, false, 0],
    ['stores none that nothing has proved', false, true, 0],
  ])('tells its steps, claims the device and %s', async (_, keepsNetwork, isUnproven, stored) => {
    const { join, joinNetwork, context, utility, passwords } = await setUp();
    context.skipWifiCredentialsForJoinProcedure = keepsNetwork;
    // Set from inside the network join, because joinTargetNetwork clears this flag just before it
    // calls the target.
    joinNetwork.mockImplementation(async () => void (context.mayHaveKeptFormerNetwork = isUnproven));
    expect(await outcomeOf(join())).toEqual(Object.values(WifiJoinProcessStep));
    expect([utility.cloudModel?.id, context.editableDeviceName]).toEqual([deviceId, 'New']);
    expect(passwords.saveNetworkMetadata).toHaveBeenCalledTimes(stored);
  });

  it('takes the same key to every try, for a device that is still joining keeps the one that it has', async () => {
    const { join, joinNetwork, cloud } = await setUp();
    joinNetwork.mockRejectedValueOnce('too early');
    await outcomeOf(join());
    await outcomeOf(join());
    // The key is the third argument of the network join and the fourth of the registration. The
    // first try fails before its claim, yet its key is kept under the serial, so the second try
    // finds it.
    const [first, second] = joinNetwork.mock.calls.map((call: unknown[]) => call[2]);
    expect([first, cloud.register.mock.lastCall![3]]).toEqual([second, second]);
    expect(second).toHaveLength(12);
  });

  it('forgets the doubts about an earlier try', async () => {
    const { join, context } = await setUp();
    context.mayHaveKeptFormerNetwork = true;
    await outcomeOf(join());
    expect(context.mayHaveKeptFormerNetwork).toBe(false);
  });

  it.each([
    ['fell silent', true, Object.values(WifiJoinProcessStep)],
    ['answered', false, expect.objectContaining({ code: 'CLOUD_JOIN' })],
  ])('waits 40 s for a device to show up in the cloud when it %s: %s', async (_, isSilent, outcome) => {
    const { join, joinNetwork, context, cloud } = await setUp();
    joinNetwork.mockImplementation(async () => void (context.hasDeviceFallenSilent = isSilent));
    // Twenty failed replies outlast the 15 tries of one claim. Only the silent device gets a
    // second claim, which uses up the other five and then succeeds.
    for (let second = 0; second < 40; second += 2) {
      cloud.identify.mockReturnValueOnce(throwError(() => ({ status: 404 })));
    }
    expect(await outcomeOf(join())).toEqual(outcome);
  });

  it('names the step that failed, and stores no password', async () => {
    const { join, joinNetwork, cloud, passwords } = await setUp();
    joinNetwork.mockRejectedValueOnce('refused');
    expect(await outcomeOf(join())).toMatchObject({ code: 'WIFI_JOIN', error: 'refused' });
    expect(cloud.identify).not.toHaveBeenCalled();
    // The network join was rejected just once, so the next join gets past it and fails in the
    // claim, whose own code stays inside the CLOUD_JOIN error.
    cloud.identify.mockReturnValue(of({ device: { id: 1, serial: 'other' } }));
    expect(await outcomeOf(join())).toMatchObject({ code: 'CLOUD_JOIN', error: { code: 'IDENTIFY_FAILURE' } });
    expect(passwords.saveNetworkMetadata).not.toHaveBeenCalled();
  });

  it.each([
    ['its page is left', 0],
    ['the flow ends', 0],
    ['another one starts', 1],
  ])('claims nothing more when %s', async (cause, claims) => {
    const { join, context, cloud } = await setUp();
    const page = new AbortController();
    const first = join(page.signal).catch((error: Error) => error.message);
    // Halfway through the one-second network join, so the first join has not begun its claim. The
    // single claim of the last row belongs to the second join.
    await vi.advanceTimersByTimeAsync(500);
    if (cause === 'its page is left') page.abort();
    else if (cause === 'the flow ends') context.endFlow();
    else void join();
    expect(await outcomeOf(first)).toBe('terminated');
    expect(cloud.register).toHaveBeenCalledTimes(claims);
  });
});

describe("the device's record", () => {
  it('stays the same when the focus of its table moves', async () => {
    const { utility, session, switches } = await setUp();
    await utility.claimDevice();
    // Loads another row into the table. The utility holds its own record, so the patch still goes
    // to deviceId, and 2500 ms are cut to 2 whole seconds.
    session.iotSwitches.resetMany([{ id: 1 }], true);
    await utility.identifyCloudModel(2500);
    expect(switches.patch.mock.calls).toEqual([[deviceId, { identify: 2 }]]);
  });

  it("is a switch for a bridge's leftover device, while the bridge and its key stay a bridge's", async () => {
    const { utility, switches, bridges, cloud } = await setUp(Api.VANTRA_SMART_BRIDGE);
    await utility.claimDevice();
    // With the kind given as a switch, the bridge id from the claim stays: the removal goes to
    // switch 3, while the leftovers are still asked for by deviceId.
    utility.setCloudModel({ id: 3 }, DeviceRegistrationApiType.IOT_SWITCH);
    await utility.removeCloudModel();
    expect([switches.removeDeviceById.mock.calls, bridges.removeDeviceById.mock.calls]).toEqual([[[3]], []]);
    await utility.loadOrphanPeripheralInfoForTargetBridge();
    expect(bridges.getOrphanBridgePeripheralsById).toHaveBeenCalledWith(deviceId);
    // The key is filed by the context's target type and not by the kind of the current record, so
    // the next claim of the bridge sends it.
    const key = utility.regenerateRegistrationKeyForCachedDeviceSerial();
    await utility.claimDevice();
    expect(cloud.register).toHaveBeenLastCalledWith('registerBridge', expect.anything(), deviceId, key);
  });

  it('is a copy in a mocked flow', async () => {
    const { utility, target, session, switches } = await setUp();
    utility.reset({ target, cloud: TestBed.inject(MockEnrollmentCloudService) });
    utility.setCloudModel(session.iotSwitches.upsert({ id: 1, name: 'Lamp' }));
    await utility.patchCloudModel({ name: 'Other' });
    expect([utility.cloudModel?.name, session.iotSwitches.get(1).name]).toEqual(['Other', 'Lamp']);
    expect(switches.patch).not.toHaveBeenCalled();
  });

  it('gets no name that is too short, and nothing once the flow has ended', async () => {
    const { utility, context, switches } = await setUp();
    await utility.claimDevice();
    // One visible character but two UTF-16 units, so a check by string length alone would count 2.
    context.editableDeviceName = '💡';
    await expect(utility.saveCloudModelEditableNameChange()).rejects.toMatchObject({ code: 'MIN_INPUT_LENGTH' });
    // From here on cloudModel is undefined, so the patch only logs a warning and resolves.
    context.endFlow();
    await utility.patchCloudModel({ customType: 'bulb' });
    expect(switches.patch).not.toHaveBeenCalled();
  });
});
