import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';
import { DeviceEnrollmentFlowType } from '../models/enrollment-types';
import { EnrollmentStartupFlowRouterService } from './enrollment-startup-flow-router.service';
import { VantraSmartEnrollmentContextService } from './vantra-smart-enrollment-context.service';

const wizard = '/enrollment/vantra-smart';

function setUp({ hasBridge = true, hasPanel = false, confirms = true } = {}) {
  const opened: string[] = [];
  const open = async (address: string) => opened.push(address) > 0;
  // The tables are empty until they are loaded.
  const held = { bridge: false, panel: false };
  TestBed.configureTestingModule({
    providers: [
      { provide: NavController, useValue: { navigateForward: open, navigateRoot: open } },
      {
        provide: AppSessionService,
        useValue: {
          iotBridges: { isEmpty: () => !held.bridge },
          residentialBreakerPanels: { isEmpty: () => !held.panel },
          loadIotBridges: async () => (held.bridge = hasBridge),
          loadResidentialBreakerPanelsAndBreakers: async () => (held.panel = hasPanel),
        },
      },
      {
        provide: AlertDialogManagerService,
        useValue: { showEnrollmentEjectFlowConfirmationDialog: async () => confirms },
      },
      {
        provide: ModalManagerService,
        useValue: { openWiFiBridgeSetupRequiredModalForResult: async () => ({ cancelled: !confirms }) },
      },
    ],
  });
  const flows = TestBed.inject(EnrollmentStartupFlowRouterService);
  return { flows, context: TestBed.inject(VantraSmartEnrollmentContextService), opened };
}

it.each([
  ['QDM01', 'VANTRA_SMART_WIFI'],
  ['QMS01', 'VANTRA_SMART_BLE_GEN_2'],
  ['QSW04', 'VANTRA_SMART_TWO_WIRE'],
  ['QVD01', 'VANTRA_VOICE'],
  ['QBR01', 'VANTRA_SMART_BRIDGE'],
  ['QMA01', 'VANTRA_SMART_HSMMA'],
])('%s is set up over %s, also after a reconfiguration', async (targetModelType, targetApiType) => {
  const { flows, context, opened } = setUp();
  await flows.startReconfigurationWizardForDevice({});
  expect(context).toMatchObject({
    targetModelType: 'QPD01',
    targetApiType: 'VANTRA_SMART_WIFI',
    flowType: DeviceEnrollmentFlowType.RECONFIGURATION,
  });
  await flows.startWizardForModelType(targetModelType);
  expect(context).toMatchObject({ targetModelType, targetApiType, flowType: DeviceEnrollmentFlowType.STANDARD });
  expect(opened).toEqual([wizard, wizard]);
});

it.each([
  ['a kind with generations', 'QFN01', true, {}, '/enrollment/generation-selection', ''],
  ['the same without the question', 'QFN01', false, {}, wizard, 'QFN01'],
  ['a kind without generations', 'QBC01', true, {}, wizard, 'QBC01'],
  ['the first panel', 'QHB', true, {}, '/enrollment/load-center', 'QHB'],
  ['another panel', 'QHB', true, { hasPanel: true }, '/enrollment/load-center/hub-replacement-fork', 'QHB'],
])('%s', async (_, kind, allowNextGen, home, address, targetModelType) => {
  const { flows, context, opened } = setUp(home);
  await flows.startWizardForModelTypeWithGenerationCheck(kind, allowNextGen);
  expect(opened).toEqual([address]);
  expect(context).toMatchObject({ preliminaryModelType: kind, targetModelType });
});

it.each(['', 'QDM03'])('starts nothing for the model %j', async (model) => {
  const { flows, context, opened } = setUp();
  await expect(flows.startWizardForModelType(model)).rejects.toThrow(`unsupported_model_type:${model}`);
  expect([context.targetModelType, opened]).toEqual(['', []]);
});

it.each([
  [true, 'QBR01', [wizard]],
  [false, '', []],
])('a two-wire device without a bridge, offer taken: %s', async (confirms, target, addresses) => {
  const { flows, context, opened } = setUp({ hasBridge: false, confirms });
  expect(await flows.startWizardForModelType('QDM04')).toBe(confirms);
  expect([context.targetModelType, opened]).toEqual([target, addresses]);
});

it.each([
  [true, { preliminaryModelType: null, targetModelType: 'QPD01' }, '/landing-tabs'],
  [false, { preliminaryModelType: 'QVD01', targetModelType: 'QVD01' }, wizard],
])('leaving a set-up, confirmed: %s', async (confirms, choice, address) => {
  const { flows, context, opened } = setUp({ confirms });
  await flows.startWizardForModelTypeWithGenerationCheck('QVD01');
  await flows.ejectActiveFlowWithConfirmation();
  expect(context).toMatchObject(choice);
  expect(opened.at(-1)).toBe(address);
});
