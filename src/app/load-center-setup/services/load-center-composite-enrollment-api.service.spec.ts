/*
 * Checks how a set-up talks to a hub and then brings it into the cloud. The composite service and
 * the set-up state run for real; transports, cloud managers, session and dialogs are fakes.
 * `replacing` wires these parts and takes a replacement flow to the point where the hub has told
 * its id. Tests then change what a fake answers and check the outcome, the requests sent or the
 * cached panel. Timers are fake, so work that has to wait ends only if it is awaited through
 * `outcomeOf`.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, Observable, of, Subject, throwError } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { ResidentialBreakerPanelApi } from '../../cloud/services';
import { DialogService } from '../../core/overlays/dialog.service';
import { AppPlatform } from '../../core/platform/app-platform';
import { tagError } from '../../core/util/errors';
import { fake } from '../../core/util/fake.testing';
import { PanelRequest } from '../../device-link/panel-api/load-center-direct-connection-api';
import { WifiDirectConnectionStateMachineService } from '../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { WifiNetworkSelectionService } from '../../device-link/wifi/wifi-network-selection.service';
import { reachOfJoin } from '../../enrollment/models/join-process';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { englishTexts, toEnglish } from '../../ui/language/english.testing';
import { LoadCenterCompositeEnrollmentApiService } from './load-center-composite-enrollment-api.service';
import { LoadCenterEnrollmentUtilityService } from './load-center-enrollment-utility.service';
import { LoadCenterBleEnrollmentService } from './transports/load-center-ble-enrollment.service';
import { PanelResponse } from './transports/load-center-enrollment-transport';
import { LoadCenterWifiEnrollmentService } from './transports/load-center-wifi-enrollment.service';

const ok = (body: unknown) => of({ code: 200, body });
const oldPanel = { id: 'OLD', name: 'Garage', residenceId: 7 } as ResidentialBreakerPanel;

/** A flow that replaces the hub "OLD" of residence 7 by the hub "NEW". */
async function replacing() {
  // A GET gets the hub's record and other methods an ACK. A test's `mockReturnValueOnce` serves
  // only the next request, after which these defaults are back.
  const hub = vi.fn<(request: PanelRequest) => Observable<PanelResponse>>(({ method }) =>
    ok(method === 'GET' ? { id: 'NEW' } : { messageType: 'ACK' }),
  );
  const transport = {
    initializeForFullEnrollmentFlow: async () => {},
    closeActiveSocketConnection: async () => {},
    restoreSocketConnection: async () => {},
    sendTransportRequest: hub,
  };
  const discover = vi.fn(() => of({ connected: true, residentialBreakerPanel: { status: 'READY' } as object }));
  // The session holds this same set, so a test that deletes 'OLD' makes the replacement look
  // carried out.
  const panelIds = new Set(['OLD', 'NEW']);
  const session = {
    preferredResidenceId: 7,
    residentialBreakerPanels: panelIds,
    loadBreakerPanelInfoById: async (id: string) => ({ id }),
    loadResidentialBreakerPanelsAndBreakers: async () => {},
  };
  const manager = { addPanelToResidence: vi.fn(), replacePanelConfiguration: vi.fn(), removePanelById: vi.fn() };
  const phone = { waitForOnlineState: vi.fn() };
  const networks = { upsertNetworkWithLoadedMetadata: async (each: unknown) => each, resetNetworkCache: vi.fn() };
  const tell = vi.fn();
  const parts = new Map<unknown, object>([
    [LoadCenterWifiEnrollmentService, transport],
    [LoadCenterBleEnrollmentService, transport],
    [WifiDirectConnectionStateMachineService, phone],
    [WifiNetworkSelectionService, networks],
    [LoadCenterManagerService, manager],
    [ResidentialBreakerPanelApi, { discover }],
    [AppSessionService, session],
    [BaseUrlManagerService, fake<BaseUrlManagerService>({ hcsHostName: 'cloud.test' })],
    [DialogService, fake<DialogService>({ tell, text: async (key: string) => toEnglish(key) })],
  ]);
  TestBed.configureTestingModule({
    providers: [englishTexts, ...[...parts].map(([provide, useValue]) => ({ provide, useValue }))],
  });
  // Outside a native shell, a development build would swap in the mock panel, and the fakes above
  // would not be asked.
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
  const api = TestBed.inject(LoadCenterCompositeEnrollmentApiService);
  const setup = TestBed.inject(LoadCenterEnrollmentUtilityService);
  // Caches 'OLD' with its name and residence; the GET below lays the new id over it. That leaves {
  // id: 'NEW', name: 'Garage', residenceId: 7 }, with 'OLD' kept only in `breakerPanelPreviousId`.
  await api.initializeReplacementFlowForPanel(oldPanel);
  await api.getPanelInfo();
  // Drops the GET above from the record but keeps the default replies, so `calls[0]` is a test's
  // own first request.
  hub.mockClear();
  return { api, setup, hub, discover, manager, phone, tell, panelIds };
}

/** How the work has ended once all its waits have passed. */
async function outcomeOf(work: Promise<unknown>): Promise<string> {
  // `allSettled` has to hold the work before the timers run, or a rejection on the way would count
  // as unhandled.
  const [[{ status }]] = await Promise.all([Promise.allSettled([work]), vi.runAllTimersAsync()]);
  return status;
}

describe('talking to a hub during its set-up', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  // Each case fails elsewhere: the 500 in `sendRequest`, the missing ACK in `assertAckResponse`,
  // the silence at the limit of 10,000 ms. The flag that marks the attributes as due is cleared
  // only behind all three.
  it.each([
    ['refuses', of({ code: 500, body: { error: { code: 'SYSTEM_ERROR' } } })],
    ['answers without an ACK', ok({})],
    ['never answers', NEVER],
  ])('the attributes stay due when the hub %s, and go out once after that', async (_, reply) => {
    const { api, setup, hub } = await replacing();
    setup.prepareCustomPanelAttributesForCommit();
    hub.mockReturnValueOnce(reply);
    expect(await outcomeOf(api.publishPanelSetupAttributes())).toBe('rejected');
    expect([await api.publishPanelSetupAttributes(), await api.publishPanelSetupAttributes()]).toEqual([true, false]);
    // The path has the id that the hub gave and the name is the old panel's. 20 and 0 are what the
    // sanitizers make of a size and an orientation that no record supplied.
    expect(hub).toHaveBeenLastCalledWith({
      method: 'POST',
      url: '/api/residentialBreakerPanels/NEW',
      options: { body: { name: 'Garage', panelSize: 20, orientation: 0, hcsHostName: 'cloud.test' } },
    });
  });

  it('a hub that is set up keeps what the person left as it was offered', async () => {
    const { api, setup, hub } = await replacing();
    await api.initializeForFullWifiEnrollmentFlow();
    setup.prepareCustomPanelAttributesForCommit();
    setup.customizedPanelAttributes.name = 'Barn';
    hub.mockReturnValueOnce(ok({ id: 'NEW', name: 'Garage', panelSize: 42, orientation: 180, commissioned: true }));
    await api.initializeDirectConnection();
    // For a commissioned hub, values equal to the offer are held back. The offered size 20 and
    // orientation 0 therefore stay out, and the hub's 42 and 180 survive in the cache. Only 'Barn'
    // differs from its offer.
    expect(hub.mock.lastCall![0].options.body).toEqual({ name: 'Barn', hcsHostName: 'cloud.test' });
    expect(setup.cachedPanelInfo).toMatchObject({ name: 'Barn', panelSize: 42, orientation: 180 });
  });

  it('a reply that comes after the flow has ended is not stored in the next one', async () => {
    const { api, setup, hub } = await replacing();
    const late = new Subject<PanelResponse>();
    hub.mockReturnValueOnce(late);
    // The request keeps the signal of the flow it began in. The next line aborts that signal, so
    // the reply is refused before `takePanel` could store it.
    const ping = api.ping();
    await api.initializeForFullWifiEnrollmentFlow();
    late.next({ code: 200, body: { id: 'NEW' } });
    expect([await outcomeOf(ping), setup.cachedPanelInfo]).toEqual(['rejected', undefined]);
  });

  it('networks without a readable name are left out', async () => {
    const { api, hub } = await replacing();
    // Two escaped bytes in a row drop the first name, a single one lets the second stay, and the
    // third entry has no name. The survivor's id is 1, its place in the unfiltered list.
    const ssids = [{ ssid: 'Caf\\xC3\\xA9' }, { ssid: 'One\\x20' }, { signalStrength: -40 }];
    hub.mockReturnValueOnce(ok({ ssids }));
    expect(await api.getWifiNetworks()).toMatchObject([{ id: 1, ssid: 'One\\x20', signalStrength: -1000 }]);
  });

  // Only the hub's own refusal ends a join: whatever else comes back, it may be on the network already.
  const refusal = { error: { code: 'INVALID_PROPERTIES' } };
  it.each([
    ['confirms', ok({ messageType: 'ACK' }), 'fulfilled'],
    ['closes its access point first', throwError(() => ({ status: 0, error: 'connection reset' })), 'fulfilled'],
    ['never answers', NEVER, 'fulfilled'],
    ['answers with a garbled text', of({ code: 200, body: '{"messageTyp\u0007:"ACK"}' }), 'fulfilled'],
    ['answers with a garbled record', ok({ messageTypf: 'ACK' }), 'fulfilled'],
    ['answers with nothing', ok(null), 'fulfilled'],
    ['refuses over HTTP', throwError(() => ({ status: 400, error: JSON.stringify(refusal) })), 'rejected'],
    ['refuses over Bluetooth', of({ code: 400, body: refusal }), 'rejected'],
    ['refuses without a reason', of({ code: 404, body: undefined }), 'rejected'],
  ])('a join, with a hub that %s', async (_, reply, outcome) => {
    // The silent hub takes the longest way: its request times out after 10 seconds, and that error
    // is judged like any other reply. The refusals arrive as JSON text, as a parsed body, and as a
    // bare { code: 404 } record.
    const { api, hub, phone } = await replacing();
    hub.mockReturnValueOnce(reply);
    expect(await outcomeOf(api.joinTargetNetwork())).toBe(outcome);
    expect(phone.waitForOnlineState).toHaveBeenCalledTimes(outcome === 'fulfilled' ? 1 : 0);
  });

  it('a reset that was confirmed is not asked for again, and still ends in the cloud', async () => {
    const { api, hub, phone, manager } = await replacing();
    // Fails the first call after the hub's ACK, when `resetPanelId` is already set. The second
    // call therefore starts at this wait and sends the hub nothing.
    phone.waitForOnlineState.mockRejectedValueOnce('offline');
    manager.removePanelById.mockRejectedValueOnce('unknown panel');
    expect(await outcomeOf(api.factoryResetPanel())).toBe('rejected');
    hub.mockClear();
    expect(await outcomeOf(api.factoryResetPanel())).toBe('fulfilled');
    expect(hub).not.toHaveBeenCalled();
    expect(manager.removePanelById).toHaveBeenCalledExactlyOnceWith('NEW');
  });

  it("a new hub is claimed although the old panel's residence is cached, even if another flow starts meanwhile", async () => {
    const { api, setup, manager } = await replacing();
    // The other flow clears the cached panel and `breakerPanelPreviousId` in the middle of the
    // claim. 'OLD' and 'NEW' still reach the replacement, because both ids were read before the
    // first write.
    manager.addPanelToResidence.mockImplementationOnce(() => api.initializeForFullWifiEnrollmentFlow());
    await setup.performCloudJoinActions();
    // The cache held residence 7 from the old panel, which equals the preferred one and would mark
    // the hub as already in it. The cloud check has overwritten that with null, since `discover`
    // reported no residence.
    expect(manager.addPanelToResidence).toHaveBeenCalledWith('NEW', 7);
    expect(manager.replacePanelConfiguration).toHaveBeenCalledWith('OLD', 'NEW');
  });

  it.each([
    ['addPanelToResidence', true, 'fulfilled'],
    ['addPanelToResidence', false, 'rejected'],
    ['replacePanelConfiguration', true, 'fulfilled'],
    ['replacePanelConfiguration', false, 'rejected'],
  ] as const)('%s without an answer, carried out: %s, ends %s', async (write, didHappen, outcome) => {
    const { setup, manager, discover, panelIds } = await replacing();
    // The write throws in both cases; only the trace differs. If it was carried out, the cloud
    // reports residence 7 and 'OLD' is gone, and this has to outweigh the error.
    manager[write].mockImplementation(async () => {
      if (didHappen) {
        discover.mockReturnValue(of({ connected: true, residentialBreakerPanel: { residenceId: 7 } }));
        panelIds.delete('OLD');
      }
      throw new Error('timeout');
    });
    expect(await outcomeOf(setup.performCloudJoinActions())).toBe(outcome);
  });

  it.each(['addPanelToResidence', 'replacePanelConfiguration'] as const)(
    '%s that is refused, since an earlier try was carried out, has succeeded',
    async (write) => {
      const { setup, manager, discover, panelIds } = await replacing();
      // The first try fails without a trace. The second is refused with 422 while the cloud
      // already shows the result, so the refusal must not end the join.
      manager[write].mockRejectedValueOnce('offline').mockImplementation(async () => {
        discover.mockReturnValue(of({ connected: true, residentialBreakerPanel: { residenceId: 7 } }));
        panelIds.delete('OLD');
        throw { status: 422 };
      });
      expect(await outcomeOf(setup.performCloudJoinActions())).toBe('fulfilled');
    },
  );

  it('a claim that the cloud was too busy for is made again', async () => {
    const { setup, manager } = await replacing();
    manager.addPanelToResidence.mockRejectedValueOnce({ status: 503 });
    expect(await outcomeOf(setup.performCloudJoinActions())).toBe('fulfilled');
    expect(manager.addPanelToResidence).toHaveBeenCalledTimes(2);
  });

  it('a developer can make the hub forget its residence', async () => {
    const { api, setup, hub } = await replacing();
    setup.prepareCustomPanelAttributesForCommit();
    // Set after `replacing`, because the start of a flow turns it off.
    setup.resetPanelResidenceIdOnAttributePublish = true;
    await api.publishPanelSetupAttributes();
    expect(hub.mock.calls[0][0].options.body).toMatchObject({ residenceId: null });
  });

  // Checks are 2000 ms apart. A flow left at 3000 ms has made those at 0 and 2000, and the one due
  // at 4000 no longer happens.
  it.each([
    ['after 30 checks', Infinity, 30],
    ['when the flow is left', 3000, 2],
  ])('the wait for a hub that never shows in the cloud ends %s', async (_, leftAfterMs, checks) => {
    const { api, setup, discover, manager } = await replacing();
    discover.mockReturnValue(of({ connected: false, residentialBreakerPanel: { status: 'NOT_READY' } }));
    if (leftAfterMs < Infinity) setTimeout(() => void api.endFlow(), leftAfterMs);
    expect(await outcomeOf(setup.performCloudJoinActions())).toBe('rejected');
    expect(discover).toHaveBeenCalledTimes(checks);
    expect(manager.addPanelToResidence).not.toHaveBeenCalled();
  });

  it.each([
    ['NOT_READY', 'not joined'],
    ['SYNCHRONIZING', 'unclaimed'],
    ['READY', 'unclaimed'],
  ])('a hub that the cloud last called %s, and that was not claimed, is %s', async (status, reach) => {
    const { setup, discover, manager } = await replacing();
    discover.mockReturnValue(of({ connected: false, residentialBreakerPanel: { status } }));
    // Only READY gets as far as this rejection. The others fail in the checks before it: NOT_READY
    // with `NEVER_JOINED`, SYNCHRONIZING with its status as the code.
    manager.addPanelToResidence.mockRejectedValue({ status: 0 });
    const failure = vi.fn();
    await outcomeOf(setup.performCloudJoinActions().catch(failure));
    expect(reachOfJoin(tagError(failure.mock.lastCall![0], 'CLOUD_JOIN'), { isLinked: false })).toBe(reach);
  });

  // A message goes before a code, and a body that is still JSON text is read as well. A network
  // error or an HTML page gives no reason, so the sentence stands without brackets.
  it.each([
    [{ error: { code: 'BSM_TIMEOUT', message: 'Timeout from BSM' } }, ' (Timeout from BSM)'],
    [{ status: 500, error: '{"error":{"code":"SYSTEM_ERROR"}}' }, ' (SYSTEM_ERROR)'],
    [{ status: 0, error: new Error('No route to host') }, ''],
    [{ status: 502, error: '<html>' }, ''],
  ])('the failure %j is told in words', async (failure, reason) => {
    const { setup, tell } = await replacing();
    await setup.showPanelUpdateErrorDialog(failure);
    expect(tell.mock.calls[0][0].subHeader).toEqual({ literal: `Failed to update panel data${reason}` });
  });
});
