/*
 * Keeps the cloud's feature records in a map by id and answers from it whether a feature is open.
 * A question looks up the record's restriction and then reads the account flag that belongs to it.
 * Before the first successful load the map is empty, so nothing is restricted yet. Records and
 * flags are read at each question, so an answer can change without a new load.
 */
import { inject, Injectable, signal } from '@angular/core';
import { cloudCall } from '../cloud/cloud-call';
import type { HcsApp } from '../cloud/models/hcs-app';
import { HcsAppApi } from '../cloud/services';
import { regardless } from '../core/util/async';
import { getLoggerForName } from '../core/util/logging';
import { AccountManagerService } from './account/account-manager.service';

const logger = getLoggerForName('HcsAppManagerService');

/** Features that the cloud releases step by step. */
export enum HcsAppFeature {
  SMART_BRIDGE = 'SMART_BRIDGE',
  VS_2WIRE = 'VS_2WIRE',
  MOTION_SENSING_DIMMER = 'MOTION_SENSING_DIMMER',
  PARTNER_SCHLAGE = 'PARTNER_SCHLAGE',
}

export enum ReleaseRestriction {
  BETA = 'BETA',
  ALPHA = 'ALPHA',
  INTERNAL = 'INTERNAL',
}

/** Tells which unreleased features the signed-in person may use. What the cloud doesn't restrict is open to all. */
@Injectable({ providedIn: 'root' })
export class HcsAppManagerService {
  private readonly hcsAppApi = inject(HcsAppApi);
  private readonly accountManager = inject(AccountManagerService);
  private readonly records = signal<ReadonlyMap<string, HcsApp>>(new Map());

  /** Loads the records anew. They count once `after` has succeeded; when either fails, the former ones stay in force. */
  async initialize(after?: Promise<unknown>): Promise<void> {
    // The request starts before `after` is awaited, so the two run side by side.
    const request = cloudCall(this.hcsAppApi.find());
    await Promise.all([after, regardless(request)]);
    const records = await request;
    logger.info('feature records: ', records.length);
    // The map is replaced as a whole: a feature that the new reply lacks loses its restriction. Of
    // two records with the same id the later one wins.
    this.records.set(new Map(records.filter((record) => !!record).map((record) => [record.id, record])));
  }

  get doesUserHaveBridgeAccess(): boolean {
    return this.doesUserHaveFeatureAccess(HcsAppFeature.SMART_BRIDGE);
  }

  get doesUserHave2WireAccess(): boolean {
    return this.doesUserHaveFeatureAccess(HcsAppFeature.VS_2WIRE);
  }

  get doesUserHaveMotionDimmerAccess(): boolean {
    return this.doesUserHaveFeatureAccess(HcsAppFeature.MOTION_SENSING_DIMMER);
  }

  get doesUserHaveSchlageAccess(): boolean {
    return this.doesUserHaveFeatureAccess(HcsAppFeature.PARTNER_SCHLAGE);
  }

  doesUserHaveFeatureAccess(id: string): boolean {
    return this.verifyUserAccountRestrictionAccess(this.records().get(id)?.releaseRestriction);
  }

  /**
   * The comparison is exact, case included: 'BETA' asks for the beta flag, while 'beta', '' and
   * undefined reach the default and give true. Each restriction looks at its own flag alone.
   */
  verifyUserAccountRestrictionAccess(restriction: unknown): boolean {
    switch (restriction) {
      case ReleaseRestriction.BETA:
        return this.accountManager.isBetaUser;
      case ReleaseRestriction.ALPHA:
        return this.accountManager.isAlphaUser;
      case ReleaseRestriction.INTERNAL:
        return this.accountManager.isInternalUser;
      default:
        return true;
    }
  }
}
