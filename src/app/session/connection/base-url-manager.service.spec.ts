/*
 * Tests how the cloud address is settled at start-up, taken over from the former generation's
 * storage, changed while running and switched through the hidden dialogs. The service works on the
 * browser's local storage; the alert controller is replaced by one that records each dialog's
 * options in `shown` and plays back the next entry of `answers`. A test therefore fills `answers`
 * before it calls the service. Storage, both lists and the injected service are renewed before
 * each test.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController, AlertOptions } from '@ionic/angular';
import { buildEnvironment, buildSettings } from '../../../environments/build';
import { answeredOverlay } from '../../core/overlays/overlay.testing';
import { HardbRealTime } from '../real-time/hardb-real-time';
import { BaseUrlManagerService } from './base-url-manager.service';

const { DEV, QA, PROD } = buildSettings.cloudBaseUrls;
const formerKey = BaseUrlManagerService.legacyPelionCloudStorageKey;

let answers: { role: string; data?: { values: unknown } }[];
let shown: AlertOptions[];
let manager: BaseUrlManagerService;

beforeEach(() => {
  localStorage.clear();
  answers = [];
  shown = [];
  const create = async (options: AlertOptions) => {
    shown.push(options);
    return answeredOverlay(answers.shift());
  };
  TestBed.configureTestingModule({
    providers: [{ provide: AlertController, useValue: { create } }],
  });
  manager = TestBed.inject(BaseUrlManagerService);
});
// The build environment is one object shared by these tests, so a target left behind would decide
// the cloud of the next one.
afterEach(() => (buildEnvironment.web_target = ''));

it.each([
  ['nothing stored', '', null, null, PROD],
  ['a stored choice', '', DEV, null, DEV],
  ['the former generation’s choice', '', null, QA, QA],
  ['a web build with a cloud of its own', 'QA', DEV, null, QA],
])('starts with %s', async (_, target, stored, former, url) => {
  buildEnvironment.web_target = target;
  if (stored) localStorage.setItem('cloudBaseUrl', stored);
  if (former) localStorage.setItem(formerKey, former);
  await expect(manager.loadStoredCloudUrl()).resolves.toBe(url);
  // Loading rewrites no stored choice: in the last row DEV stays stored although the build's own
  // QA is used. The former key is gone in each row.
  expect([localStorage.getItem('cloudBaseUrl'), localStorage.getItem(formerKey)]).toEqual([stored, null]);
});

it.each([
  ['https://cloud.example', 'https://cloud.example:443/api'],
  ['http://localhost:8100', 'http://localhost:8100/api'],
])('names one port in the API address of %s', (url, address) => {
  manager.currentBaseUrl = url;
  expect(manager.currentBaseUrlApiServer).toBe(address);
});

it('takes the former choice over once', async () => {
  localStorage.setItem(formerKey, QA);
  await manager.loadStoredCloudUrl();
  // Put back to show that the flag set by the first load counts, not a missing key: the second
  // load ignores QA and ends at the default.
  localStorage.setItem(formerKey, QA);
  await expect(manager.loadStoredCloudUrl()).resolves.toBe(PROD);
});

it('changes everything that hangs on the cloud at once, and stores it only when asked to', async () => {
  const setSocketURL = vi.spyOn(HardbRealTime, 'setSocketURL');
  manager.currentBaseUrl = QA;
  expect(setSocketURL).toHaveBeenLastCalledWith(`${QA}/socket`);
  expect([manager.selectedCloudType, manager.hasProdSelected, manager.hcsHostName]).toEqual([
    'QA',
    false,
    'qa.localhost',
  ]);
  expect(localStorage.getItem('cloudBaseUrl')).toBeNull();
  await manager.selectProd();
  expect([manager.hasProdSelected, localStorage.getItem('cloudBaseUrl')]).toEqual([true, PROD]);
});

describe('the hidden choice of cloud', () => {
  const code = (authCode: string) => ({ role: 'confirm', data: { values: { authCode } } });

  // The columns are the queued answers, the headers of the dialogs in order, and the address at
  // the end. The failure notice finds the queue empty. Capitals in the code don't matter, but a
  // trailing blank makes it wrong.
  it.each([
    ['cancelled', [{ role: 'cancel' }], ['Switch Cloud'], PROD],
    ['a wrong code', [code('tqbzwm4')], ['Switch Cloud', 'Cloud Change Failed'], PROD],
    ['a blank too many', [code('tqbzwm4k ')], ['Switch Cloud', 'Cloud Change Failed'], PROD],
    ['no cloud chosen', [code('tqbzwm4k'), { role: 'cancel' }], ['Switch Cloud', 'Select Cloud'], PROD],
    [
      'the code in capitals and a cloud',
      [code('TQBZWM4K'), { role: 'confirm', data: { values: QA } }],
      ['Switch Cloud', 'Select Cloud'],
      QA,
    ],
  ])('%s', async (_, given, headers, url) => {
    manager.currentBaseUrl = PROD;
    answers = given;
    await manager.changeCloudWithAuthentication();
    expect([shown.map(({ header }) => header), manager.currentBaseUrl]).toEqual([headers, url]);
  });
});
