import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { Subject } from 'rxjs';
import { CloudAuth } from '../../cloud/cloud-auth';
import { DeepLink, DeepLinkPlugin } from '../../core/platform/plugins/deep-links';
import { regardless } from '../../core/util/async';
import { HarlundDomain } from '../../core/util/domains';
import { LevelFilter, LogEvent, RxConsole } from '../../core/util/logging';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { AppDeeplinksManagerService } from './app-deeplinks-manager.service';
import { AppIntentManagerService } from './app-intent-manager.service';
import { WebappNativeDeeplinkUtilityService } from './webapp-native-deeplink-utility.service';

const links = new Subject<DeepLink>();
const baseUrls = { currentBaseUrl: HarlundDomain.PROD };
const went: unknown[][] = [];
const navigate = async (...args: unknown[]) => !!went.push(args);

async function start() {
  went.length = 0;
  baseUrls.currentBaseUrl = HarlundDomain.PROD;
  TestBed.configureTestingModule({
    providers: [
      { provide: DeepLinkPlugin, useValue: { onDeepLink: () => links } },
      { provide: BaseUrlManagerService, useValue: baseUrls },
      { provide: NavController, useValue: { navigateRoot: navigate, navigateForward: navigate } },
    ],
  });
  const manager = TestBed.inject(AppDeeplinksManagerService);
  manager.enableStartupWindow();
  await manager.initialize();
  return manager;
}

it('only a link to a known cloud switches the cloud, and the one after another service not', async () => {
  const manager = await start();
  const open = (address: string) => {
    links.next({ url: address });
    return baseUrls.currentBaseUrl;
  };
  expect(open('https://dev.example.com.evil.example/')).toBe(HarlundDomain.PROD);
  expect(open('no address')).toBe(HarlundDomain.PROD);
  manager.disableBaseUrlChangeForNextInteraction();
  expect(open(`${HarlundDomain.QA}/x`)).toBe(HarlundDomain.PROD);
  expect(open(`${HarlundDomain.QA}/x`)).toBe(HarlundDomain.QA);
});

it('a link that comes while the app starts leads on when the start is over', async () => {
  const manager = await start();
  expect(await manager.handleStartupDeepLink()).toBe(false);
  links.next({ url: 'vudodezerorode://reset?access_token=abc%2F1' });
  await Promise.resolve();
  expect(went).toEqual([]);
  expect(manager.didReceiveDeeplinkOnStartup).toBe(true);
  manager.disableStartupWindow();
  expect(await manager.handleStartupDeepLink()).toBe(true);
  expect(went).toEqual([['/reset-password', { queryParams: { access_token: 'abc/1' }, skipLocationChange: true }]]);
});

it("the cloud of a link that launched the app outlasts the start's loading of the stored one", async () => {
  const manager = await start();
  links.next({ url: `${HarlundDomain.QA}/reset?access_token=abc` });
  baseUrls.currentBaseUrl = HarlundDomain.PROD;
  manager.disableStartupWindow();
  await manager.handleStartupDeepLink();
  expect(baseUrls.currentBaseUrl).toBe(HarlundDomain.QA);
});

it('the link to the phone app carries no sign-in when there is none', () => {
  TestBed.configureTestingModule({
    providers: [
      { provide: CloudAuth, useValue: { getCurrentUserId: () => null, getAccessTokenId: () => null } },
      { provide: BaseUrlManagerService, useValue: { selectedCloudType: 'QA' } },
    ],
  });
  expect(TestBed.inject(WebappNativeDeeplinkUtilityService).generateDeepLinkQueryParams()).toBe(
    'isNativeDeeplinkRequest=true&userId=&accessToken=&cloudType=QA',
  );
});

it('of the answer to another app only the names get into the log', async () => {
  const events: LogEvent[] = [];
  const output = RxConsole.enable(LevelFilter.TRACE, (event) => events.push(event));
  await regardless(TestBed.inject(AppIntentManagerService).returnIntent({ ANSWER: 's3cr3t' }));
  output.unsubscribe();
  expect(JSON.stringify(events)).toContain('ANSWER');
  expect(JSON.stringify(events)).not.toContain('s3cr3t');
});

it.each([
  ['vudodezerorode://x?after_password_reset&reset?access_token=1', '/login'],
  ['https://cloud/registration-successful', '/landing-tabs'],
  ['https://cloud/api/AugustIntegrations/redirect?code=1', '/august'],
  ['vudodezerorode://schlage_integration/o_auth?code=1', '/schlage'],
  ['https://cloud/else', undefined],
])('%s leads to %s', async (url, page) => {
  const manager = await start();
  manager.disableStartupWindow();
  links.next({ url });
  await Promise.resolve();
  expect(went[0]?.[0]).toBe(page);
});
