/*
 * Drives the start and the end of the set-up flows through a real router, with faked transports,
 * dialogs and cloud. The setup function builds the world and records which transport or panel
 * initializer was used, and the walk then presses on from page to page until a step has no next
 * action. The tables of models pin down the steps, the transport and the claim for adding and for
 * reconfiguring. The later tests cover the other entries, the refusals and double taps, and the
 * clearing up that must happen once however a flow ends.
 */
import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { LoadingController } from '@ionic/angular/loading-controller';
import { lastValueFrom } from 'rxjs';
import { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { DialogService } from '../../core/overlays/dialog.service';
import { fake } from '../../core/util/fake.testing';
import { WifiDirectConnectionStateMachineService } from '../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { FourButtonControllerManagerService } from '../../devices/services/four-button-controller-manager.service';
import { LoadCenterCompositeEnrollmentApiService } from '../../load-center-setup/services/load-center-composite-enrollment-api.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';
import { VantraSmartCompositeEnrollmentApiService } from './composite-enrollment-api.service';
import { CompositeIotDeviceEnrollmentUtilityService } from './device-enrollment-utility.service';
import { homeId, restoreTimersAndMocks, serial, setUpEnrollment } from './enrollment.testing';
import { EnrollmentStartupFlowRouterService } from './enrollment-startup-flow-router.service';
import { VantraSmartEnrollmentWizardUtilityService } from './enrollment-wizard-utility.service';
import { VantraSmartBleEnrollmentApiBaseService } from './transports/ble-enrollment-api.service';
import { VantraSmartTwoWireEnrollmentApiService } from './transports/two-wire-enrollment-api.service';
import { VantraSmartWifiEnrollmentApiService } from './transports/wifi-enrollment-api.service';

afterEach(restoreTimersAndMocks);

const preflight = '/enrollment/vantra-smart/preflight-check';

/**
 * The flags decide what the cloud will report and what the person answers: confirms serves both
 * the question on leaving and the offer to set up a bridge first.
 */
function setUp({ model = 'QDM02', hasBridge = true, hasPanel = false, confirms = true } = {}) {
  /** The transport of every start. */
  const used: string[] = [];
  // These three are mocks shared by all transports, so a test can make one fail, or count its
  // calls, without knowing which transport the model picks.
  const prepare = vi.fn(async () => undefined);
  const disconnect = vi.fn(async () => undefined);
  const restoreNetworking = vi.fn(async () => undefined);
  const transport = (name: string) => ({
    // The name is noted before the preparation runs, so a start that fails there is still
    // recorded.
    vsEnrollmentInitializeForFlow: () => (used.push(name), prepare()),
    vsEnrollmentSupportsP2pConnections: async () => true,
    vsEnrollmentP2pDisconnect: disconnect,
    hasWifiConnectedStatus: async () => true,
    async vsEnrollmentAssignRemoteConnection() {
      // The world is declared further down; this works because the method runs only when a flow
      // calls it, long after the set-up has returned.
      world.context.deviceSerial = serial;
      // For two-wire devices the fake claims right here, while connecting; the claim of the other
      // transports has to come from the flow itself.
      if (name === 'two-wire') await TestBed.inject(CompositeIotDeviceEnrollmentUtilityService).claimDevice();
    },
  });
  // Stands in for the whole panel api: a method whose name begins with init or end records that
  // name when called, and all else is undefined. That includes then, so a promise that resolves
  // with this object does not take it for another promise.
  const panelApi = new Proxy(
    {},
    { get: (_, name: string) => (/^init|^end/.test(name) ? async () => used.push(name) : undefined) },
  );
  const overlay = { present: async () => undefined, dismiss: async () => true };
  // A mock rather than a plain function, because the tests on leaving count how often the person
  // was asked.
  const ask = vi.fn(async () => confirms);
  const world = setUpEnrollment(
    [
      provideRouter([{ path: '**', canActivate: [() => guard.lets], children: [] }]),
      provideLocationMocks(),
      { provide: VantraSmartWifiEnrollmentApiService, useValue: transport('access point') },
      { provide: VantraSmartBleEnrollmentApiBaseService, useValue: transport('Bluetooth') },
      { provide: VantraSmartTwoWireEnrollmentApiService, useValue: transport('two-wire') },
      {
        provide: LoadCenterCompositeEnrollmentApiService,
        useValue: fake<LoadCenterCompositeEnrollmentApiService>(panelApi),
      },
      { provide: FourButtonControllerManagerService, useValue: {} },
      {
        provide: WifiDirectConnectionStateMachineService,
        useValue: fake<WifiDirectConnectionStateMachineService>({
          enableInternetConnectionServicesAndReset: restoreNetworking,
        }),
      },
      { provide: DialogService, useValue: {} },
      { provide: LoadingController, useValue: { create: async () => overlay } },
      {
        provide: AlertDialogManagerService,
        useValue: fake<AlertDialogManagerService>({ showEnrollmentEjectFlowConfirmationDialog: ask }),
      },
      {
        provide: ModalManagerService,
        useValue: { openWiFiBridgeSetupRequiredModalForResult: async () => ({ cancelled: !confirms }) },
      },
    ],
    { model },
  );
  // An object, not a plain boolean: the route guard reads the property at each navigation, so a
  // test can shut the way after the set-up.
  const guard = { lets: true };
  // The tables are empty until they are loaded.
  const { session } = world;
  // The bridge enters the table as an effect of loading. A start that read the table without
  // asking the cloud first would find no bridge, even with hasBridge set.
  session.loadIotBridges.mockImplementation(async () => hasBridge && session.iotBridges.upsert({ id: 1 }));
  session.loadResidentialBreakerPanelsAndBreakers.mockImplementation(
    async () => hasPanel && session.residentialBreakerPanels.upsert({ id: 1 }),
  );
  const [flows, router] = [TestBed.inject(EnrollmentStartupFlowRouterService), TestBed.inject(Router)];
  return { ...world, flows, router, guard, used, ask, prepare, disconnect, restoreNetworking };
}

/** Does on each step what its page does for a person who agrees to everything. Gives the steps after the first. */
async function walk(): Promise<string> {
  const wizard = TestBed.inject(VantraSmartEnrollmentWizardUtilityService);
  const utility = TestBed.inject(CompositeIotDeviceEnrollmentUtilityService);
  // A function, because the mode belongs to the address of the moment and must be read when a step
  // runs, not when the walk begins.
  const mode = () => TestBed.inject(Router).routerState.snapshot.root.queryParams['mode'];
  // Maps the last part of an address to a short label and the action that leads on. The preflight
  // page has an empty label, and the final page has no action, which ends the walk.
  const pages: Record<string, [name: string, next?: () => Promise<unknown>]> = {
    'preflight-check': ['', () => wizard.onEnrollmentPreflightCheckComplete()],
    'open-wifi-settings': ['settings', () => wizard.navigateTo('select-wifi-network')],
    'select-wifi-device': ['devices', () => wizard.onIotP2pConnectionSelected()],
    'select-wifi-network-skip-check': ['keep?', () => wizard.navigateTo('network-join')],
    'select-wifi-network': ['networks', () => wizard.navigateTo('network-join')],
    'network-join': [
      'join',
      () => lastValueFrom(utility.performBlockingJoinActions()).then(() => wizard.onNetworkJoinComplete()),
    ],
    'select-iot-bridge-peripheral': ['peripherals', () => wizard.navigateToBridgePeripheralJoin()],
    'bridge-peripheral-join': [
      'adopt',
      () =>
        wizard
          .performDynamicBridgePeripheralJoinActions(mode())
          .then(() => wizard.onDynamicBridgePeripheralJoinActionsComplete(mode())),
    ],
    'select-device-icon': ['icon', () => wizard.onDeviceIconUpdateCompleteOrSkip()],
    'enter-device-name': ['name', () => wizard.onDeviceNameUpdateCompleteOrSkip()],
    'select-device-room': ['room', () => wizard.onRoomAssignmentCompleteOrSkip()],
    'setup-complete': ['done'],
  };
  const visited: string[] = [];
  // Twelve pages are more than the longest expected way, so a flow that runs in circles ends in a
  // failed comparison instead of a hanging test.
  while (visited.length < 12) {
    // Cuts off the wizard's prefix and the query: /enrollment/vantra-smart/network-join?mode=x
    // becomes network-join.
    const step = TestBed.inject(Router).url.replace(/^\/enrollment\/[^/]+\/|\?.*/g, '');
    // A page without an entry is listed under its own address and stops the walk, which is how
    // login-with-amazon and bluetooth-ota come to be the last step of a result.
    const [name, next] = pages[step] ?? [step];
    visited.push(name);
    if (!next) break;
    await next();
  }
  // The empty label of the preflight page leaves a blank in front, which the trim takes away.
  return visited.join(' ').trim();
}

/**
 * Two-wire devices go through the same steps whether they are added or reconfigured, so the table
 * uses this for both columns.
 */
const twoWire = 'peripherals adopt icon name room done';

// prettier-ignore
describe.each([
  ['QDM01 QDM05 QSW01 QPM01 QPD01 QPS01 QRC01 QFN01', 'access point', 'registerDevice', 'settings networks join icon name room done', 'settings networks join done'],
  ['QBC01 QBC02', 'access point', 'registerDevice', 'settings networks join name room button-selection/9', 'settings networks join done'],
  ['QDM02 QMS01 QSW02 QPM02 QPD02 QRC02 QFN02', 'Bluetooth', 'registerDevice', 'devices keep? join icon name room done', 'devices keep? join done'],
  ['QVD01', 'Bluetooth', 'registerDevice', 'devices networks join name room login-with-amazon', 'devices networks join done'],
  ['QBR01', 'Bluetooth', 'registerBridge', 'devices keep? join name done', 'devices keep? join done'],
  ['QMA01', 'Bluetooth', 'registerHsmma', 'devices networks join name done', 'devices networks join done'],
  ['QDM04 QSW04', 'two-wire', 'registerDevice', twoWire, twoWire],
  ['QDM03 QDM06 QSW03', 'access point', '', '', 'settings networks join done'],
])('%s', (models, transport, claim, adding, reconfiguring) => {
  // An empty column for adding marks models that cannot be added as new; they run the refusal
  // branch instead.
  it.each(models.split(' '))(adding ? 'adding %s' : '%s is refused', async (model) => {
    const { flows, used, cloud, router } = setUp({ model });
    if (!adding) {
      // The error comes before any flow is chosen, hence no transport in the list and an address
      // that is still the root.
      await expect(flows.startWizardForModelType(model)).rejects.toThrow(`unsupported_model_type:${model}`);
      return expect([used, router.url]).toEqual([[], '/']);
    }
    await flows.startWizardForModelType(model);
    expect([await walk(), used]).toEqual([adding, [transport]]);
    // Compares the kind of call and the residence and drops the other arguments. The single row
    // also proves that the device was claimed once.
    expect(cloud.register.mock.calls.map(([call, residenceId]) => [call, residenceId])).toEqual([[claim, homeId]]);
  });

  // Covers the refused models as well: QDM03 cannot be added, yet a device of that model already
  // in the residence can be moved, because the reconfiguration falls back to the Wi-Fi type when
  // the model has no type of its own.
  it.each(models.split(' '))('reconfiguring %s', async (model) => {
    const { flows, used, cloud, record } = setUp({ model });
    await flows.startReconfigurationWizardForDevice(record);
    expect([await walk(), used]).toEqual([reconfiguring, [transport]]);
    // Identifying is expected once for a two-wire device and not at all for the rest.
    expect(cloud.identify).toHaveBeenCalledTimes(transport === 'two-wire' ? 1 : 0);
  });
});

describe('the other starts', () => {
  it.each([
    ['startVantraVoiceBleAmazonLoginWizard', 'QVD01', 'devices login-with-amazon'],
    ['startVantraSmartWifiGenWizardForBluetoothOTA', 'QPD01', 'devices bluetooth-ota'],
  ] as const)('%s neither joins nor claims', async (start, model, steps) => {
    const { flows, used, context } = setUp();
    // Called without a model, so the QPD01 expected for the Bluetooth update is the default that
    // the context chooses for an undefined model type.
    await flows[start]();
    expect([await walk(), used, context.targetModelType]).toEqual([steps, ['Bluetooth'], model]);
  });

  it.each([
    ['startLoadCenterWizard', false, /load-center(\/preflight-setup)?$/, 'initializeForFullBleEnrollmentFlow'],
    ['startLoadCenterWizard', true, /hub-replacement-fork$/, 'initializeForFullBleEnrollmentFlow'],
    ['startReconfigurationWizardForBreakerPanel', true, /open-wifi-settings$/, 'initializeReconfigurationFlowForPanel'],
    ['startReplacementWizardForBreakerPanel', true, /open-wifi-settings$/, 'initializeReplacementFlowForPanel'],
    ['startLoadCenterBleFactoryResetWizard', true, /preflight-ble-check$/, 'initializeForBleFactoryResetFlow'],
  ] as const)('%s, with a panel in the home: %s', async (start, hasPanel, address, initializer) => {
    const { flows, used, router } = setUp({ hasPanel });
    // The panel is passed to every start; those that take no parameter ignore it.
    await flows[start](new ResidentialBreakerPanel({ id: 'A', model: 'QHB' }));
    expect(router.url).toMatch(address);
    // An ended flow would have added endFlow to the list, so a single name also shows that the
    // wizard is still open.
    expect(used).toEqual([initializer]);
  });

  it.each([
    ['a kind with generations', 'QFN01', true, '/enrollment/generation-selection', ''],
    ['the same without the question', 'QFN01', false, preflight, 'QFN01'],
    ['a kind without generations', 'QBC01', true, preflight, 'QBC01'],
  ])('%s', async (_, kind, allowNextGen, address, targetModelType) => {
    const { flows, context, router } = setUp();
    await flows.startWizardForModelTypeWithGenerationCheck(kind, allowNextGen);
    expect(router.url).toBe(address);
    // While the question about the generation is open, just the preliminary type is set. The
    // target type is written when a flow is prepared, so it is still empty in the first row.
    expect(context).toMatchObject({ preliminaryModelType: kind, targetModelType });
  });

  it.each([
    [true, 'QBR01', preflight],
    [false, '', '/'],
  ])('a two-wire device without a bridge, offer taken: %s', async (confirms, target, address) => {
    const { flows, context, router } = setUp({ hasBridge: false, confirms });
    // Accepting swaps the flow for that of a bridge, so the target is QBR01 and not the model
    // asked for. Declining gives no flow, and the start returns false before anything is prepared.
    expect(await flows.startWizardForModelType('QDM04')).toBe(confirms);
    expect([context.targetModelType, router.url]).toEqual([target, address]);
  });

  it('asks for the preferred residence only when none is on screen, and starts once for two taps', async () => {
    const { flows, context, session, used } = setUp();
    session.residenceId = undefined;
    // The first call sets its starting mark before it waits for anything, so the second one
    // returns false at once. Only the Bluetooth of QDM02 is used, and not the access point of
    // QDM01.
    await Promise.all([flows.startWizardForModelType('QDM02'), flows.startWizardForModelType('QDM01')]);
    expect([context.targetResidenceId, used]).toEqual([77, ['Bluetooth']]);
  });
});

describe('the end of a flow', () => {
  type World = ReturnType<typeof setUp>;

  // The close button is pressed twice at the same time; the second press must give up while the
  // first question is still open.
  it.each<[string, (world: World) => Promise<unknown>]>([
    ['the close button', ({ flows }) => Promise.all([1, 2].map(() => flows.ejectActiveFlowWithConfirmation()))],
    ['a page outside', ({ router }) => router.navigateByUrl('/login')],
    ['a new start', ({ flows }) => flows.startWizardForModelType('QDM01')],
  ])('by %s closes the link and restores the networking, once', async (_, leave) => {
    const world = setUp();
    await world.flows.startWizardForModelType('QDM02');
    // Held from the first flow, since a new start may give the context another signal.
    const { flowEnded } = world.context;
    // Support pages and the button and group pages lie outside the enrollment address but belong
    // to the wizard, so visiting them must not end the flow.
    for (const page of ['/support/contact-us', '/button-type-selection/1', '/group-configuration-summary/1']) {
      await world.router.navigateByUrl(page);
    }
    expect(flowEnded.aborted).toBe(false);
    // The link fails to close, and the networking must come back all the same.
    world.disconnect.mockRejectedValueOnce('lost');
    await leave(world);
    // Leaving by a plain navigation starts the clearing up without waiting for it, so the result
    // may come a little later than the new page.
    await vi.waitFor(() => expect(world.restoreNetworking).toHaveBeenCalledOnce());
    // A single disconnect shows that the flow is let go before its link is closed, so a second
    // trigger finds nothing left to end.
    expect([flowEnded.aborted, world.disconnect.mock.calls.length]).toEqual([true, 1]);
    // One question for the close button and none for the two other ways out.
    expect(world.ask.mock.calls.length).toBeLessThan(2);
  });

  it.each<[string, (world: World) => unknown]>([
    ['fails', ({ prepare }) => prepare.mockRejectedValue('no radio')],
    ['is refused by a guard', ({ guard }) => (guard.lets = false)],
    [
      'is overtaken by a navigation',
      ({ prepare, router }) => prepare.mockImplementation(async () => void (await router.navigateByUrl('/elsewhere'))),
    ],
  ])('comes at once when its start %s', async (_, arrange) => {
    const world = setUp();
    // Changes the world after it is built and before the start, as the mock and the guard are
    // consulted only during the start.
    arrange(world);
    // The failing preparation rejects while the other two cases resolve to false; the catch brings
    // all three to the same result.
    expect(await world.flows.startWizardForModelType('QDM01').catch(() => false)).toBe(false);
    expect([world.context.isFlowRunning, world.router.url === preflight]).toEqual([false, false]);
    // The preparation may already have switched the networking over, so even a flow that never
    // opened has to be cleared up.
    expect(world.restoreNetworking).toHaveBeenCalledOnce();
  });

  it.each([
    [true, { preliminaryModelType: null, targetModelType: 'QPD01', isFlowRunning: false }, '/landing-tabs'],
    [false, { preliminaryModelType: 'QVD01', targetModelType: 'QVD01', isFlowRunning: true }, preflight],
  ])('confirmed: %s', async (confirms, state, address) => {
    const { flows, context, router } = setUp({ confirms });
    await flows.startWizardForModelTypeWithGenerationCheck('QVD01');
    await flows.ejectActiveFlowWithConfirmation();
    const { preliminaryModelType, targetModelType, isFlowRunning } = context;
    // After leaving, the target is QPD01 because the model type is initialized again without a
    // model. When the person stays, nothing changes, the running mark and the page included.
    expect([{ preliminaryModelType, targetModelType, isFlowRunning }, router.url]).toEqual([state, address]);
  });

  it('leaves a late answer without effect', async () => {
    const { flows, router, bridges, context } = setUp({ model: 'QBR01' });
    await flows.startWizardForModelType('QBR01');
    // Gives the flow the record of a bridge, whose id the question about leftover devices needs.
    TestBed.inject(CompositeIotDeviceEnrollmentUtilityService).setCloudModel({ id: 1 });
    // The person leaves for the login page while the bridge is still being asked, so the serial
    // arrives after the flow has ended.
    bridges.getOrphanBridgePeripheralsById.mockImplementation(() =>
      router.navigateByUrl('/login').then(() => [serial]),
    );
    // Whether the late step rejects or resolves does not matter here; what counts is that it
    // neither moves the router nor stores the serial.
    await TestBed.inject(VantraSmartEnrollmentWizardUtilityService)
      .onDeviceNameUpdateCompleteOrSkip()
      .catch(() => false);
    expect([router.url, context.bridgeOrphanPeripheralSerials]).toEqual(['/login', []]);
  });
});

it.each([
  ['QVD01', '1.0.1.72', false],
  ['QVD01', '', false],
  ['QVD01', '1.0.1.73', true],
  ['QDM02', '', true],
])('%s at the version %j takes an open network: %s', async (model, deviceVersion, takesIt) => {
  const { flows, context } = setUp();
  await flows.startWizardForModelType(model);
  context.deviceVersion = deviceVersion;
  expect(TestBed.inject(VantraSmartCompositeEnrollmentApiService).doesTargetAcceptOpenNetworks).toBe(takesIt);
});
