/*
 * Gathers one record of device fields and writes it as indented JSON for the log.
 * `dynamicPlatformTarget` picks the source: the device plugin inside the native shell, otherwise a
 * record of the same shape made from the browser's agent text. Either way its `uuid` is the one
 * from the fingerprint service.
 */
import { inject, Injectable } from '@angular/core';
import { AppPlatform } from '../../core/platform/app-platform';
import { DevicePlugin, NullDevicePlugin } from '../../core/platform/plugins/device';
import { AppFingerprintService } from '../../core/storage/app-fingerprint.service';
import { parseSemanticVersion } from '../../core/util/semver';
import { jsonStringifySafe } from '../../core/util/values';

/** What the browser calls itself. */
export function getPlatformAgent(): string {
  const { userAgent, vendor } = navigator;
  // The first non-empty value wins; with none of them the result is an empty string, not
  // undefined.
  return String(userAgent || vendor || (window as { opera?: unknown }).opera || '');
}

/** Describes the phone or browser for the log. */
@Injectable({ providedIn: 'root' })
export class PlatformDiagnosticsService {
  private readonly device = inject(NullDevicePlugin);
  private readonly fingerprint = inject(AppFingerprintService);

  /**
   * Picks eight fields by name, so nothing else that the plugin holds gets into the log. The
   * phone's own `uuid` is still among them: whoever logs the result has to replace it.
   */
  static getSerializableFields(record: DevicePlugin): DevicePlugin {
    const { shellVersion, model, platform, uuid, version, manufacturer, isVirtual, serial } = record;
    return { shellVersion, model, platform, uuid, version, manufacturer, isVirtual, serial };
  }

  get browserDiagnostics(): DevicePlugin {
    const agent = getPlatformAgent();
    return {
      shellVersion: 'browser',
      model: agent,
      platform: 'browser',
      uuid: this.fingerprint.uuid,
      version: parseSemanticVersion(agent),
      manufacturer: agent,
      isVirtual: false,
      serial: agent,
    };
  }

  /**
   * In the native case `uuid` has to stay behind the spread, or the phone's own id would overwrite
   * the fingerprint's.
   */
  get dynamicPlatformTarget(): DevicePlugin {
    if (!AppPlatform.isNativeShell) return this.browserDiagnostics;
    // The phone's own id is the key to what is stored encrypted on it.
    return { ...PlatformDiagnosticsService.getSerializableFields(this.device), uuid: this.fingerprint.uuid };
  }

  dumpSerializableFields(): string {
    return jsonStringifySafe(this.dynamicPlatformTarget, null, '\t');
  }
}
