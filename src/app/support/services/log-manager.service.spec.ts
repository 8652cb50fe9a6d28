/*
 * Runs LogManagerService against fake log files, file plugin, transfer and dialogs, and checks
 * where the log goes, when it is emptied and what a person is told after sharing. setUp() gives
 * the service together with a record, seen, that the fakes write to and the tests read. Build
 * settings and the platform have to be in place before setUp(), since the service decides on
 * console output as soon as it is created.
 */
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { afterEach, expect, it, vi } from 'vitest';
import english from '../../../assets/i18n/en-us.json';
import { buildEnvironment } from '../../../environments/build';
import { CloudAuth } from '../../cloud/cloud-auth';
import { NgLogFileStream } from '../../core/logging/log-file-stream';
import { answeredOverlay } from '../../core/overlays/overlay.testing';
import { AppPlatform } from '../../core/platform/app-platform';
import { NgFilePluginGuard } from '../../core/platform/plugins/files';
import { AppFingerprintService } from '../../core/storage/app-fingerprint.service';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { fake } from '../../core/util/fake.testing';
import { NgLogTransferManager } from '../../session/log-transfer-manager';
import { LogManagerService } from './log-manager.service';

/**
 * A shallow copy made while the module loads, before a test changes the shared object; afterEach()
 * writes these values back into it.
 */
const build = { ...buildEnvironment };

function setUp({ canWriteFiles = true } = {}) {
  const seen = { console: 'silent', removed: [] as string[], cleared: 0, dialogs: [] as string[] };
  const logFiles = {
    combinedDirectoryPath: 'cache/logs/',
    serializeRxConsole: () => (canWriteFiles ? Promise.resolve() : Promise.reject('disk full')),
    clear: async () => seen.cleared++,
  };
  const files = {
    // The second old file is answered with a rejection, as a missing one; the purge must get past
    // it and remove just the first.
    checkFile: (_: string, name: string) => (name === 'debug-logs-1.txt' ? Promise.resolve(true) : Promise.reject(1)),
    removeFile: async (_: string, name: string) => seen.removed.push(name),
  };
  const transfer = {
    // The later of the two calls wins: on a developers' phone the constructor leaves 'by level'
    // and initialize() then overwrites it with 'lines'.
    enableBrowserConsoleLogs: () => (seen.console = 'by level'),
    enableNativeConsoleLogs: () => (seen.console = 'lines'),
    getLogEmailBaseOptions: async () => ({ message: 'Hello', logFilePaths: [] }),
  };
  const create = async ({ subHeader }: { subHeader: string }) => {
    seen.dialogs.push(subHeader);
    return answeredOverlay();
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: NgLogFileStream, useValue: logFiles },
      { provide: NgFilePluginGuard, useValue: fake<NgFilePluginGuard>(files) },
      { provide: NgLogTransferManager, useValue: transfer },
      { provide: AppFingerprintService, useValue: fake<AppFingerprintService>({ load: async () => 'uuid' }) },
      { provide: AlertController, useValue: { create } },
    ],
  });
  TestBed.inject(TranslateService).setTranslation('en', english);
  TestBed.inject(TranslateService).use('en');
  // Injecting the manager runs its constructor, which reads the build settings for the console; a
  // change made after this call comes too late for that.
  return { manager: TestBed.inject(LogManagerService), seen };
}

afterEach(() => {
  Object.assign(buildEnvironment, build);
  vi.restoreAllMocks();
  // share is assigned, not spied on, so restoreAllMocks() would leave it for the next test.
  Reflect.deleteProperty(navigator, 'share');
});

const published = { production: true };

it.each([
  ['a published phone app logs to files only', { ...published, webapp: false }, true, 'silent'],
  ["a developers' phone app also prints the files' lines", { webapp: false }, true, 'lines'],
  ['a published web app logs nowhere', published, false, 'silent'],
  ['the web app of the DEV cloud logs to the console', { ...published, web_target: 'DEV' }, true, 'by level'],
])('%s', async (_, settings, isLogging, output) => {
  // Object.assign() returns buildEnvironment itself, so this both changes it and reads webapp.
  // Rows without webapp keep the build's own value.
  const isPhone = !Object.assign(buildEnvironment, settings).webapp;
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(isPhone);
  const { manager, seen } = setUp();
  expect(await manager.initialize()).toBe(isLogging);
  expect(seen).toMatchObject({ console: output, removed: isPhone ? ['debug-logs-1.txt'] : [] });
});

it('goes on with the console on a phone that takes no files', async () => {
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
  const { manager, seen } = setUp({ canWriteFiles: false });
  expect(await manager.initialize()).toBe(true);
  expect(seen.console).toBe('by level');
});

it('begins a new log for another person, not for the one who signs in again or for the first', async () => {
  const { seen } = setUp();
  const auth = TestBed.inject(CloudAuth);
  const cleared = [];
  // 1 claims an unowned log, 1 again changes nothing, 2 clears it once, 2 again keeps it, and 1
  // finds 2 as the owner and clears it a second time: 0, 0, 1, 1, 2.
  for (const userId of [1, 1, 2, 2, 1]) {
    auth.setToken({ id: 'token', userId });
    TestBed.tick();
    // claimLogFiles() stores the owner after clearing, so once a new id stands in the storage, the
    // count is final for that person.
    await vi.waitFor(() =>
      expect(TestBed.inject(NativeStorageService).get(LogManagerService.ownerStorageKey)).toBe(userId),
    );
    cleared.push(seen.cleared);
    auth.clear();
    TestBed.tick();
  }
  expect(cleared).toEqual([0, 0, 1, 1, 2]);
});

it.each([
  ['confirms shared logs', async () => undefined, ['Logs have been sent to our development team.']],
  ['says nothing when the sheet was closed', () => Promise.reject(new Error('Share canceled')), []],
  [
    'gives the reason of a failure as plain text',
    () => Promise.reject(new Error("can't read <logs>")),
    ["Couldn't share log files: can't read <logs>"],
  ],
  ['gives the code of a failure without words', () => Promise.reject({ code: 12 }), ["Couldn't share log files: 12"]],
])('%s', async (_, share, dialogs) => {
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
  Object.assign(navigator, { share });
  const { manager, seen } = setUp();
  await manager.shareNativeLogFilesWithResultDialog();
  // A closed sheet must end as false from shareNativeLogFiles(): a thrown error would add an ERROR
  // dialog to the empty list.
  expect(seen.dialogs).toEqual(dialogs);
});
