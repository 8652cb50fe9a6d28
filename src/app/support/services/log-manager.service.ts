/*
 * Sends the app's log to files on a phone or to the console, and hands the files over by upload or
 * share sheet. Loading the module sets how much several classes may log. Creating the service may
 * open the console at once, ahead of initialize(), which tries the log files and falls back to the
 * console. Beside that, an effect follows the signed-in person and empties the files when they
 * pass to somebody else.
 */
import { effect, inject, Injectable } from '@angular/core';
import { buildEnvironment } from '../../../environments/build';
import { CloudAuth } from '../../cloud/cloud-auth';
import type { AppLog } from '../../cloud/models/app-log';
import { LogFileStream, NgLogFileStream } from '../../core/logging/log-file-stream';
import { DialogService, DialogText, plainButton } from '../../core/overlays/dialog.service';
import { AppPlatform } from '../../core/platform/app-platform';
import { NgFilePluginGuard } from '../../core/platform/plugins/files';
import { hasShareSheet, openShareSheet } from '../../core/platform/plugins/share-sheet';
import { AppFingerprintService } from '../../core/storage/app-fingerprint.service';
import { NativeStorageProxyBase, NativeStorageService } from '../../core/storage/native-storage.service';
import { regardless } from '../../core/util/async';
import { HarlundDomainType } from '../../core/util/domains';
import { getLoggerForName, LevelFilter, RxConsole } from '../../core/util/logging';
import { NgHarlundDomainManager } from '../../session/connection/harlund-domain-manager';
import { NgLogTransferManager } from '../../session/log-transfer-manager';
import { HardbRealTime } from '../../session/real-time/hardb-real-time';
import { HardbSocketConnection } from '../../session/real-time/hardb-socket-connection';
import { ModelSubscriptionManager } from '../../session/real-time/model-subscription-manager';
import { NgHardbRealTimeWatcherDirective } from '../../session/real-time/ng-hardb-real-time-watcher.directive';
import { ObservableWebSocket } from '../../session/real-time/observable-web-socket';

const logger = getLoggerForName('LogManagerService');

// These would fill the log files within minutes.
for (const { debug } of [ObservableWebSocket, NgHardbRealTimeWatcherDirective, NgHarlundDomainManager]) {
  debug.enabled = false;
}
for (const { debug } of [HardbRealTime, HardbSocketConnection, ModelSubscriptionManager]) {
  debug.minLevel = LevelFilter.DEBUG;
}
NativeStorageProxyBase.debug.minLevel = LevelFilter.INFO;
LogFileStream.maxJsonLength = 300;

/**
 * Fixed when the module loads, so a later change to buildEnvironment.production doesn't move it,
 * unlike canEmitLogsToGlobalConsole, which reads the settings on each call.
 */
const minLevel = buildEnvironment.production ? LevelFilter.DEBUG : LevelFilter.TRACE;

/** Decides where the app's log goes, and gets the log files off the phone. */
@Injectable({ providedIn: 'root' })
export class LogManagerService {
  /** The files of a former version. */
  static readonly deprecatedLogRotationFiles = ['debug-logs-1.txt', 'debug-logs-2.txt'];

  /** Whose homes and devices the log files may name. */
  static readonly ownerStorageKey = 'logFilesPersonId';

  private readonly auth = inject(CloudAuth);
  private readonly storage = inject(NativeStorageService);
  private readonly logFiles = inject(NgLogFileStream);
  private readonly filePlugin = inject(NgFilePluginGuard);
  private readonly transfer = inject(NgLogTransferManager);
  private readonly fingerprint = inject(AppFingerprintService);
  private readonly dialogs = inject(DialogService);

  constructor() {
    this.tryEnableBrowserLogging();
    effect(() => {
      const personId = this.auth.getCurrentUserId();
      // Compares with null, so an id of 0 would count as a person. Signing out leaves the stored
      // owner alone, which is how the same person is known on coming back.
      if (personId !== null) void this.claimLogFiles(personId);
    });
  }

  static get canEmitLogsToGlobalConsole(): boolean {
    const { production, webapp, web_target } = buildEnvironment;
    // A developers' build prints on phone and web alike; a published one prints just as a web app
    // for DEV, so a published phone app with web_target DEV stays silent.
    return !production || (webapp && web_target === HarlundDomainType.DEV);
  }

  /** False when this build logs nowhere. */
  async initialize(): Promise<boolean> {
    // Files come first, the console is the fallback: a developers' phone that refuses files still
    // gives true, a published one gives false.
    if (!(await this.tryEnableNativeLogging())) return this.tryEnableBrowserLogging();
    logger.info('native logging activated');
    return true;
  }

  async tryEnableNativeLogging(): Promise<boolean> {
    if (!AppPlatform.isNativeShell) {
      logger.info('no native shell, skipping native logging');
      return false;
    }
    try {
      // A refusal jumps to the catch, so the old files are removed only after the new ones have
      // started.
      await this.logFiles.serializeRxConsole(minLevel);
      for (const name of LogManagerService.deprecatedLogRotationFiles) await this.purgeLogFileIfExists(name);
      if (LogManagerService.canEmitLogsToGlobalConsole) this.transfer.enableNativeConsoleLogs();
      return true;
    } catch (error) {
      logger.error('could not start the log files', error);
      return false;
    }
  }

  tryEnableBrowserLogging(): boolean {
    if (!LogManagerService.canEmitLogsToGlobalConsole) return false;
    RxConsole.main.configure(minLevel);
    this.transfer.enableBrowserConsoleLogs();
    return true;
  }

  /** The cloud's record of the upload; nothing when its reply names another one. */
  uploadNativeLogFiles(comment: string): Promise<AppLog | undefined> {
    return this.transfer.uploadNativeLogFiles(buildEnvironment.app_id, buildEnvironment.version, comment);
  }

  /** False when the person closed the share sheet. */
  async shareNativeLogFiles(message?: string): Promise<boolean> {
    try {
      const uuid = await this.fingerprint.load();
      const options = await this.transfer.getLogEmailBaseOptions(buildEnvironment.app_id, message);
      const isShared = await openShareSheet({
        title: `My Harlund Mobile App Logs [${uuid}]`,
        text: options.message,
        files: options.logFilePaths,
      });
      logger.info(`share result: ${isShared}`);
      return isShared;
    } catch (error) {
      logger.warn(`failed to complete log sharing process: ${error}`, error);
      // Thrown on after logging, so that false keeps its one meaning and the caller can show the
      // reason.
      throw error;
    }
  }

  async shareNativeLogFilesWithResultDialog(message?: string): Promise<void> {
    try {
      if (!(await this.shareNativeLogFiles(message))) {
        return logger.info('performAsyncLogActionWithResultDialog() assuming action was canceled');
      }
      await this.tell('SUCCESS_EMPHASIS', 'LOG_FILES_WERE_SENT');
    } catch (error) {
      // null becomes {} because it can't be destructured; a plain string has none of these fields
      // and is used itself. For { message: '', code: 12 } the empty text turns into undefined and
      // the reason is '12'. A code of 0 is kept too, as ?? passes over null and undefined alone.
      const { message: text, code, error: inner } = (error ?? {}) as Record<string, unknown>;
      // The phone's bridge gives a failure without words an empty message.
      const reason = String((text || undefined) ?? code ?? inner ?? error ?? '');
      await this.tell('ERROR', { key: 'LOG_FILES_WERE_NOT_SENT', params: { reason } });
    }
  }

  async canShareViaEmailSafe(): Promise<boolean> {
    try {
      // The await keeps a rejection inside this try; returned bare, it would pass the catch and
      // reach the caller.
      return await hasShareSheet();
    } catch (error) {
      logger.warn('canShareViaEmailSafe() failed: ', error);
      return false;
    }
  }

  /** The log names the homes and devices of whoever was signed in, so the next person begins a new one. */
  private async claimLogFiles(personId: number): Promise<void> {
    // An empty path leaves both the log and the stored owner as they are.
    if (!this.logFiles.combinedDirectoryPath) return;
    try {
      // With no owner stored the default is the person at hand, so the first one keeps what was
      // logged before signing in. With 1 stored and 2 signing in, the log is cleared.
      const ownerId = await this.storage.getItemOrDefault(LogManagerService.ownerStorageKey, personId);
      if (ownerId !== personId) await this.logFiles.clear();
      // Stored last: if clearing fails, the former owner stays on record and the next claim tries
      // again.
      this.storage.set(LogManagerService.ownerStorageKey, personId);
    } catch (error) {
      logger.error('could not begin a new log', error);
    }
  }

  private async purgeLogFileIfExists(name: string): Promise<void> {
    const directory = this.logFiles.combinedDirectoryPath;
    // checkFile() may reject for a missing file; through regardless() that counts as no file, so
    // the purge ends here and the caller's loop goes on to the next name.
    if (!(await regardless(this.filePlugin.checkFile(directory, name)))) return;
    logger.warn(`purgeLogFileIfExists() removing file: ${name}`);
    await regardless(this.filePlugin.removeFile(directory, name));
  }

  private async tell(header: string, subHeader: DialogText): Promise<void> {
    await this.dialogs.tell({ header, subHeader, buttons: [plainButton('OK')] });
  }
}
