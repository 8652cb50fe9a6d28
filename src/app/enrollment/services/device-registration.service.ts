import { inject, Injectable } from '@angular/core';
import { filter, firstValueFrom, Observable, timeout } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { regardless } from '../../core/util/async';
import { getErrorCode, throwTaggedError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { retryLoop } from '../../core/util/retry';
import { NgHardbRealTime } from '../../session/real-time/hardb-real-time';
import { errorSummary } from '../../ui/dialogs/error-text';
import { DeviceRegistrationApiType as Kind } from '../models/enrollment-types';
import { ClaimReply, DEVICE_KINDS, EnrolledDevice } from './device-kinds';
import { NgVantraSmartRegistrationKeyManager, RegistrationKeyMap } from './registration-key-manager';

const logger = getLoggerForName('CompositeIotDeviceRegistrationService');

const IDENTIFY_RETRIES = { max: 15, delay: 2000 };
const DISCOVER_RETRIES = { max: 30, delay: 2000 };
const ADD_RETRIES = { max: 10, delay: 2000 };
const IDENTIFY_RESET_TIMEOUT_MS = 5000;

export interface DeviceRegistrationOptions {
  residenceId: number;
  deviceSerial: string;
  apiType: Kind;
  /** Without it the key that the device was given is sent, or an empty one. */
  registrationKey?: string;
  /** Claims also a device that belongs to the residence already. */
  forceAddResidence?: boolean;
}

export enum DeviceRegistrationErrorCode {
  MISSING_DEVICE_SERIAL = 'MISSING_DEVICE_SERIAL',
  MISSING_RESIDENCE_ID = 'MISSING_RESIDENCE_ID',
  ALREADY_BELONGS_TO_RESIDENCE = 'ALREADY_BELONGS_TO_RESIDENCE',
  INVALID_DEVICE_IDENTIFY_INSTANCE = 'INVALID_DEVICE_IDENTIFY_INSTANCE',
  IDENTIFY_FAILURE = 'IDENTIFY_FAILURE',
  INVALID_DEVICE_DISCOVER_INSTANCE = 'INVALID_DEVICE_DISCOVER_INSTANCE',
  DISCOVER_FAILURE = 'DISCOVER_FAILURE',
  ALREADY_REGISTERED = 'ALREADY_REGISTERED',
  REGISTRATION_FAILURE = 'REGISTRATION_FAILURE',
  UNKNOWN = 'UNKNOWN',
}

const Code = DeviceRegistrationErrorCode;

/**
 * Claims a device for a residence. A device that has just got its network takes a while to show up in the cloud, so
 * every step is tried again and again, whatever the failure.
 */
@Injectable({ providedIn: 'root' })
export class CompositeIotDeviceRegistrationService {
  private readonly kinds = inject(DEVICE_KINDS);
  private readonly keys = inject(NgVantraSmartRegistrationKeyManager);
  private readonly realTime = inject(NgHardbRealTime);

  /** The keys that devices of this kind were given. */
  keysOf(kind: Kind): RegistrationKeyMap {
    return this.keys.forCategory(this.kinds[kind].recordClass.getModelName());
  }

  /** Gives the device's row, which has the focus of its table. After `stop` nothing more is sent or stored. */
  async register(options: DeviceRegistrationOptions, stop?: AbortSignal): Promise<EnrolledDevice> {
    const { residenceId, deviceSerial, apiType } = options;
    if (!deviceSerial) throwTaggedError('no_device_serial', Code.MISSING_DEVICE_SERIAL);
    if (!(residenceId > 0)) throwTaggedError('no_target_residence', Code.MISSING_RESIDENCE_ID);
    let device = await this.identifyDeviceWithRetry(apiType, deviceSerial, stop);
    if (device.residenceId !== residenceId || options.forceAddResidence) {
      device = await this.addDeviceToResidenceWithRetry(options, device.id, stop);
    }
    const acknowledged = await this.waitForDeviceIdentifyValueReset(apiType, device);
    stop?.throwIfAborted();
    return this.kinds[apiType].table.upsertFocus({ ...device, ...acknowledged });
  }

  /** Gives the record that the identification brought. */
  async identifyAndDiscoverDeviceWithRetry(kind: Kind, serial: string): Promise<EnrolledDevice> {
    const device = await this.identifyDeviceWithRetry(kind, serial);
    await retryLoop(() => this.discoverDeviceBySerial(kind, serial), DISCOVER_RETRIES);
    return device;
  }

  private identifyDeviceWithRetry(kind: Kind, serial: string, stop?: AbortSignal): Promise<EnrolledDevice> {
    return retryLoop(() => this.identifyDeviceBySerial(kind, serial), IDENTIFY_RETRIES, stop);
  }

  private async identifyDeviceBySerial(kind: Kind, serial: string): Promise<EnrolledDevice> {
    const reply = await ask(this.kinds[kind].api.identify(serial, 1));
    if (refuses(reply, 'already belongs')) throwTaggedError(reply, Code.ALREADY_BELONGS_TO_RESIDENCE);
    if (!reply.device) throwTaggedError(reply, Code.INVALID_DEVICE_IDENTIFY_INSTANCE);
    if (reply.device.serial !== serial) throwTaggedError(reply, Code.IDENTIFY_FAILURE);
    return reply.device;
  }

  private async discoverDeviceBySerial(kind: Kind, serial: string): Promise<void> {
    const request = this.kinds[kind].api.discover?.(serial);
    if (!request) return logger.warn(`${kind} has no discovery, skipping it`);
    const reply = await ask(request);
    if (!reply.device) throwTaggedError(reply, Code.INVALID_DEVICE_DISCOVER_INSTANCE);
    if (reply.device.identify !== 0) throwTaggedError(reply, Code.DISCOVER_FAILURE);
  }

  /**
   * An attempt without an answer may have been carried out: then "already registered" can mean to this residence, and
   * after the last attempt the device itself is asked for.
   */
  private async addDeviceToResidenceWithRetry(
    options: DeviceRegistrationOptions,
    deviceId: number,
    stop?: AbortSignal,
  ): Promise<EnrolledDevice> {
    const { residenceId, deviceSerial, apiType } = options;
    const key = options.registrationKey || (this.keysOf(apiType).getKey(deviceSerial) ?? '');
    let mayHaveClaimed = false;
    const expectClaimed = async (error: unknown) => {
      const device = await regardless(this.identifyDeviceBySerial(apiType, deviceSerial));
      if (device?.residenceId !== residenceId) throw error;
      return device;
    };
    const attempt = async () => {
      try {
        const reply = await ask(this.kinds[apiType].register(residenceId, deviceId, key), Code.REGISTRATION_FAILURE);
        if (refuses(reply, 'already registered')) throwTaggedError(reply, Code.ALREADY_REGISTERED);
        if (reply.messages?.id !== deviceId) throwTaggedError(reply, Code.REGISTRATION_FAILURE);
        return reply.messages;
      } catch (error) {
        mayHaveClaimed ||= getErrorCode(error) === Code.REGISTRATION_FAILURE;
        if (!mayHaveClaimed || getErrorCode(error) !== Code.ALREADY_REGISTERED) throw error;
        return expectClaimed(error);
      }
    };
    try {
      return await retryLoop(attempt, ADD_RETRIES, stop);
    } catch (error) {
      // One that belonged to the residence before tells nothing of this claim.
      if (!mayHaveClaimed || options.forceAddResidence || stop?.aborted) throw error;
      return expectClaimed(error);
    }
  }

  /** The device sets `identify` back when it has blinked. One that doesn't is claimed all the same. */
  private async waitForDeviceIdentifyValueReset(kind: Kind, device: EnrolledDevice): Promise<object | void> {
    if (device.identify === 0) return;
    const changes: Observable<object> = this.realTime.forModel(this.kinds[kind].recordClass).forId(device.id).watch();
    const reset = changes.pipe(filter((change) => 'identify' in change && change.identify === 0));
    return firstValueFrom(reset.pipe(timeout(IDENTIFY_RESET_TIMEOUT_MS))).catch(() =>
      logger.warn(`device ${device.id} did not acknowledge its identification`),
    );
  }
}

async function ask(request: Observable<ClaimReply>, failureCode = Code.UNKNOWN): Promise<ClaimReply> {
  try {
    return (await cloudCall(request)) ?? {};
  } catch (error) {
    logger.warn('a request of the claim failed: ', errorSummary(error));
    throwTaggedError(error, failureCode);
  }
}

function refuses(reply: ClaimReply, phrase: string): boolean {
  return String(reply.error?.message).toLowerCase().includes(phrase);
}
