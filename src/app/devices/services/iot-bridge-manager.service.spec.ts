/*
 * Tests the bridge manager against a small cloud in memory: records holds the state of each
 * bridge, nodes what each one hears, and events the live news. A command changes the record, lets
 * onCommand act as the bridge and then puts the reply into the session, so a test decides when an
 * outcome appears and by which way it can be noticed. The last group of tests runs on Angular's
 * HTTP testing backend instead, in order to lose the answer to a command.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Observable, of, Subject } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { IotBridge } from '../../cloud/models/iot-bridge';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { IotBridgeApi } from '../../cloud/services';
import { PivotMap } from '../../core/util/pivot-map';
import { AppSessionService } from '../../session/app-session.service';
import { NgHardbRealTime } from '../../session/real-time/hardb-real-time';
import { IotBridgeManagerService } from './iot-bridge-manager.service';

describe('IotBridgeManagerService', () => {
  let manager: IotBridgeManagerService;
  let session: { iotBridges: PivotMap<IotBridge>; iotSwitches: PivotMap<IotSwitch>; loadIotSwitches(): Promise<void> };
  /** What the cloud holds, and what it tells live. */
  let records: Record<number, Partial<IotBridge>>;
  let events: Subject<Partial<IotBridge>>;
  /** Runs in the cloud while a command is being answered. */
  let onCommand: (id: number) => void;
  let nodes: Record<number, object[]>;

  beforeEach(() => {
    // Bridge 3 is the offline one. Device n1 is heard by bridges 1 and 2 at different strengths,
    // n2 by bridge 1 alone and without a serial.
    records = { 1: { connected: true }, 2: { connected: true }, 3: { connected: false } };
    nodes = { 1: [{ id: 'n1', serial: 'a', rssi: -70 }, { id: 'n2' }], 2: [{ id: 'n1', serial: 'a', rssi: -50 }] };
    events = new Subject();
    // By default a scan is over by the time its command is answered.
    onCommand = (id) => Object.assign(records[id], { nodeScan: false });
    session = { iotBridges: new PivotMap(), iotSwitches: new PivotMap(), loadIotSwitches: async () => undefined };
    const api = {
      patchAttributes: (id: number, changes: object) => {
        // The reply is copied before onCommand runs, so an outcome set there is missing from the
        // reply and can be found only by reading the record again.
        const reply = { id, ...Object.assign(records[id], changes) };
        onCommand(id);
        session.iotBridges.upsert(reply as IotBridge);
        return of(reply);
      },
      findById: (id: number) => of({ id, ...records[id] }),
      // Hands out copies, so that fields added to a found device do not end up in nodes.
      getNodeScanList: (id: number) => of({ nodeScanList: nodes[id]?.map((node) => ({ ...node })) }),
      removeIotBridge: () => of({}),
    };
    // Whatever model and id are asked for, the same stream comes back. A Subject does not replay,
    // so news sent before anyone subscribes is lost.
    const watch = { forModel: () => ({ forId: () => ({ watch: (): Observable<unknown> => events }) }) };
    TestBed.configureTestingModule({
      providers: [
        { provide: IotBridgeApi, useValue: api },
        { provide: AppSessionService, useValue: session },
        { provide: NgHardbRealTime, useValue: watch },
      ],
    });
    manager = TestBed.inject(IotBridgeManagerService);
  });

  it('lists a device once, from the bridge that hears it best, and passes over bridges that fail', async () => {
    const found = await manager.loadManyEnrollableBridgePeripheralsById([3, 1, 2]);
    // For n1 the -50 of bridge 2 is stronger than the -70 of bridge 1, so bridge 2 is named and
    // one conflict remains. Bridge 3 fails, but the others have answered, so its failure does not
    // surface.
    expect(found.map(({ id, bridgeId, conflicts }) => [id, bridgeId, conflicts?.length])).toEqual([
      ['n1', 2, 1],
      ['n2', 1, 0],
    ]);
    // Of no answer at all nobody can say that nothing was heard.
    await expect(manager.loadManyEnrollableBridgePeripheralsById([3])).rejects.toThrow('bridge_disconnected');
    // No bridges asked is not a failure, unlike the case above in which the only bridge asked has
    // failed.
    expect(await manager.loadManyEnrollableBridgePeripheralsById([])).toEqual([]);
  });

  it('refuses a command to an offline bridge at once', () =>
    expect(manager.performIotBridgeNodeScanById(3)).rejects.toThrow('bridge_disconnected'));

  it('hears an outcome that came before it could listen', async () => {
    // The final state is in the record before the command returns and no event is sent, so the
    // manager has to look at the record itself.
    onCommand = (id) => (records[id].nodeEnrollState = 4);
    expect(await manager.addPeripheralToBridgeById(1, 'n1')).toBe(true);
  });

  it('finds an outcome of which no news came', async () => {
    // The clock must be faked before the call, so that the timers the manager starts are faked
    // too. The record changes after 5 seconds without an event, and the manager has to notice it
    // by reading again within the 11 seconds that pass here.
    vi.useFakeTimers();
    onCommand = (id) => void setTimeout(() => (records[id].nodeEnrollState = 4), 5000);
    const result = manager.addPeripheralToBridgeById(1, 'n1');
    await vi.advanceTimersByTimeAsync(11_000);
    vi.useRealTimers();
    expect(await result).toBe(true);
  });

  it.each([
    [4, true],
    [5, false],
  ])('waits for a final state: %s', async (state, outcome) => {
    onCommand = () => undefined;
    const result = manager.removePeripheralFromBridgeById(1, 'a');
    // Lets the waiting promise callbacks run first, so that the manager is listening before the
    // events are sent.
    await new Promise((resolve) => setTimeout(resolve));
    // States 2 and 3 are not final, and neither the text '4' nor undefined counts as a state. If
    // '4' were accepted, the row with 5 would come out true. The 9 arrives after the decision and
    // changes nothing.
    for (const nodeEnrollState of [2, 3, '4', undefined, state, 9]) events.next({ nodeEnrollState });
    expect(await result).toBe(outcome);
  });

  it('finds the serials that no device of the home has', async () => {
    session.iotSwitches.upsert({ id: 1, serial: 'b' } as IotSwitch);
    // Serial 'b' belongs to a device of the home and n2 has no serial, which leaves 'a'.
    nodes[1].push({ id: 'n3', serial: 'b' });
    expect(await manager.getOrphanBridgePeripheralsById(1)).toEqual(['a']);
  });

  // Device 3 names no bridge. When the bridge has no serial either, two undefined values must not
  // count as a match, or device 3 would be removed along with it.
  it.each([
    ['S1', [2, 3]],
    [undefined, [1, 2, 3]],
  ])('takes the devices behind it along when a bridge with serial %s goes', async (serial, left) => {
    session.iotBridges.upsert({ id: 1, serial } as IotBridge);
    session.iotSwitches.upsertMany([
      { id: 1, iotBridgeSerial: 'S1' },
      { id: 2, iotBridgeSerial: 'S2' },
      { id: 3 },
    ] as IotSwitch[]);
    await manager.removeDeviceById(1);
    expect([session.iotBridges.size(), session.iotSwitches.map(({ id }) => id)]).toEqual([0, left]);
  });
});

// The serial in the second row shares its last four characters with the ordered id, apart from
// upper and lower case, and is accepted as the same device. The third row ends in 0002, so its
// final state 4 does not count for this order.
it.each([
  ['is at work on it', { nodeEnrollState: 3, nodeEnrollId: 'HARDN-Switch-00a3' }, true],
  ['has done it and names the serial', { nodeEnrollState: 4, nodeEnrollId: 'D40E_33B7_00A3' }, true],
  ['still tells of another device', { nodeEnrollState: 4, nodeEnrollId: 'D40E_33B7_0002' }, 'failed'],
])('after an order whose answer was lost, a bridge that %s', async (_, state, outcome) => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const http = TestBed.inject(HttpTestingController);
  // Tries again until exactly one GET is waiting, then answers it with a connected bridge in the
  // given state.
  const tell = (fields: object) =>
    vi.waitFor(() => http.expectOne({ method: 'GET' }).flush({ id: 1, connected: true, ...fields }));
  const manager = TestBed.inject(IotBridgeManagerService);
  // A rejection becomes the word 'failed', so that one comparison serves all rows.
  const result = manager.addPeripheralToBridgeById(1, 'HARDN-Switch-00a3').catch(() => 'failed');
  // Looked for without any waiting, so the command must go out before the manager first gives up
  // control.
  http.expectOne({ method: 'PUT' }).error(new ProgressEvent('error'));
  await tell(state);
  // Once the order is recognised, the manager reads the bridge a second time and finds the final
  // state; in the failing row no second answer is given.
  if (outcome === true) await tell({ nodeEnrollState: 4 });
  expect(await result).toBe(outcome);
});
