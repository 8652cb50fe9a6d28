/*
 * Writes a block about the build, the device and the platform into the log.
 * `dumpEnvironmentToLogs` does so at once and notes the time; the delayed variant goes through it
 * only when more than an hour has passed since then.
 */
import { inject, Injectable } from '@angular/core';
import { buildEnvironment } from '../../../environments/build';
import { AppPlatform } from '../../core/platform/app-platform';
import { AppFingerprintService } from '../../core/storage/app-fingerprint.service';
import { getLoggerForName } from '../../core/util/logging';
import { PlatformDiagnosticsService } from './platform-diagnostics.service';

const logger = getLoggerForName('AppBootstrapService');

const environmentDumpPause = 60 * 60 * 1000;

/** Writes into the log what support needs to know of the app and the phone. */
@Injectable({ providedIn: 'root' })
export class EnvironmentDumpService {
  private readonly fingerprint = inject(AppFingerprintService);
  private readonly diagnostics = inject(PlatformDiagnosticsService);

  /**
   * In ms, and only in memory: 0 lets the delayed variant write when nothing has been dumped yet.
   */
  private lastEnvironmentDump = 0;

  async dumpEnvironmentToLogs(label: string): Promise<void> {
    this.lastEnvironmentDump = Date.now();
    const mask = '***';
    // Later keys win over spread ones, so the copy is masked while `buildEnvironment` keeps its
    // values.
    const environment = { ...buildEnvironment, google_maps_api_key: mask, google_recaptcha_site_key: mask };
    const lines = {
      'app instance uuid': this.fingerprint.uuid,
      environment: JSON.stringify(environment, null, '\t'),
      'platform diagnostics': this.diagnostics.dumpSerializableFields(),
      'platform flags': AppPlatform.dumpState(),
    };
    logger.warn('*'.repeat(87));
    logger.warn(`${'>'.repeat(22)} APPLICATION ${label}`);
    // Names are padded to 20 characters, the length of `platform diagnostics`; `environment` gets
    // nine spaces before it.
    for (const [name, text] of Object.entries(lines)) logger.warn(`${name.padStart(20)} :: ${text}`);
    logger.warn('*'.repeat(87));
  }

  async dumpEnvironmentToLogsAfterExtendedDelay(label: string): Promise<void> {
    if (Date.now() - this.lastEnvironmentDump > environmentDumpPause) await this.dumpEnvironmentToLogs(label);
  }
}
