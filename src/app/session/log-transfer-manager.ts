/*
 * Sends log events to one console printer at a time, starts the log files, and gathers what a log
 * e-mail or an upload needs. The e-mail path only builds options from the fingerprint and the
 * rotated files. The upload path creates a record in the cloud first and then posts the files
 * under its id.
 */
import { HttpClient, HttpHeaders } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { Subscription } from 'rxjs';
import { CloudApiSettings } from '../cloud/cloud-api-settings';
import { CloudAuth } from '../cloud/cloud-auth';
import { cloudCall } from '../cloud/cloud-call';
import { AppLog } from '../cloud/models/app-log';
import { AppLogApi } from '../cloud/services';
import { LogFileStream, NgLogFileStream } from '../core/logging/log-file-stream';
import { NullDevicePlugin } from '../core/platform/plugins/device';
import { HarlundAppFingerprintManager } from '../core/storage/app-fingerprint';
import { getLoggerForName, LevelFilter, LogEvent, RxConsole } from '../core/util/logging';
import { isPopulatedString } from '../core/util/values';

const logger = getLoggerForName('NgLogTransferManager');

export interface LogEmailOptions {
  appId: string;
  appFingerprint: string;
  subject: string;
  message: string;
  logFilePaths: string[];
}

/** Where the app's log goes: to the console, to files, to an e-mail and to the cloud. */
@Injectable({ providedIn: 'root' })
export class NgLogTransferManager {
  private readonly device = inject(NullDevicePlugin);
  private readonly http = inject(HttpClient);
  private readonly auth = inject(CloudAuth);
  private readonly appLogs = inject(AppLogApi);
  private readonly logFiles = inject(NgLogFileStream);
  private readonly fingerprint = inject(HarlundAppFingerprintManager);
  /**
   * The one printer in force, if there is one; `printBy` replaces it.
   */
  private consoleOutput?: Subscription;

  /** One line an event, as in the log files. */
  enableNativeConsoleLogs(): void {
    this.printBy((event) => console.log(LogFileStream.serializeEventForNativeStorage(event)));
  }

  /** With the values to unfold, by level. */
  enableBrowserConsoleLogs(): void {
    this.printBy(({ level, message, optionalParams }) => {
      // ERROR and whatever ranks above it go to console.error, exactly WARN to console.warn, the
      // rest to console.log.
      const output = level >= LevelFilter.ERROR ? 'error' : level === LevelFilter.WARN ? 'warn' : 'log';
      console[output](message, ...optionalParams);
    });
  }

  /** False when this device can't keep log files. */
  async trySerializeRxConsole(level?: LevelFilter, skipConsole = false): Promise<boolean> {
    try {
      await this.logFiles.serializeRxConsole(level);
      // Reached only once the files have started, so after a failure the console output stays as
      // it was.
      if (!skipConsole) this.enableNativeConsoleLogs();
      return true;
    } catch (error) {
      logger.error('could not start the log files', error);
      return false;
    }
  }

  async getLogEmailBaseOptions(appId: string, message?: string): Promise<LogEmailOptions> {
    const appFingerprint = await this.fingerprint.load();
    const files = await this.logFiles.getChronologicalRotationFiles();
    const directory = this.logFiles.combinedDirectoryPath;
    // A message without text is replaced by the prompt. Files of size 0 are left out, and each
    // path joins directory and name: "/logs" and "a.txt" give "/logs/a.txt".
    return {
      appId,
      appFingerprint,
      subject: `${appId} Harlund Mobile App Logs [${appFingerprint}]`,
      message: isPopulatedString(message)
        ? message
        : 'Please enter any additional information for these logs below:\n\n',
      logFilePaths: files.filter(({ metadata }) => metadata.size > 0).map(({ entry }) => `${directory}/${entry.name}`),
    };
  }

  /** The cloud's record of the upload; nothing when its reply names another one. */
  async uploadNativeLogFiles(appId: string, appVersion: string, comment = ''): Promise<AppLog | undefined> {
    const { version, model, platform, manufacturer } = this.device;
    // This must come before the post, since the address of the upload carries the new record's id.
    const record = await cloudCall(
      this.appLogs.create({
        appId,
        appVersion,
        comment,
        personId: this.auth.getCurrentUserId(),
        osVersion: version,
        hardwareModel: model,
        platform,
        hardwareManufacturer: manufacturer,
      }),
    );
    const form = await this.logFiles.createUploadForm();
    // The form may lack a "file" entry; the log then shows undefined and the upload goes on.
    logger.info(`formData blob size: ${(form.get('file') as Blob | null)?.size}`);
    const url = `${CloudApiSettings.getPath()}/${CloudApiSettings.getApiVersion()}/AppLogs/uploadLog?id=${record.id}`;
    // The post goes through HttpClient directly and not through a method of the API class, so its
    // sign-in header has to be added here.
    const headers = this.appLogs.authenticate(url, new HttpHeaders());
    const reply = await cloudCall(this.http.post<AppLog | null>(url, form, { headers }), 15000);
    // For record 7, a reply of null or with id 8 gives undefined. A request that fails rejects
    // instead.
    return reply?.id === record.id ? reply : undefined;
  }

  private printBy(print: (event: LogEvent) => void): void {
    // Without this, a second call would leave two printers subscribed and each event would appear
    // twice.
    this.consoleOutput?.unsubscribe();
    this.consoleOutput = RxConsole.main.configured.subscribe(print);
  }
}
