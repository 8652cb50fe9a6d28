/*
 * Connects a PreferenceManager with the cloud's person API. The manager gets this service as its
 * backend, and each request goes out under the id of whoever is signed in at that moment, so a
 * change of person needs no new manager.
 */
import { inject, Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import { CloudAuth } from '../../cloud/cloud-auth';
import { PersonApi } from '../../cloud/person-api';
import { getLoggerForName } from '../../core/util/logging';
import { PreferenceManager, PreferenceRecord } from '../../core/util/preference-manager';

const logger = getLoggerForName('AppPreferencesManagerService');

/** The preferences that the signed-in person keeps in the cloud, shared by all of the person's phones. */
@Injectable({ providedIn: 'root' })
export class AppPreferencesManagerService {
  private readonly cloudAuth = inject(CloudAuth);
  private readonly personApi = inject(PersonApi);

  /**
   * Has to stay below the two injected fields: field initializers run in order, and the manager
   * receives this object while it is still being built.
   */
  readonly manager = new PreferenceManager(this, buildEnvironment.app_id);

  getCurrentUserId() {
    return this.cloudAuth.getCurrentUserId();
  }

  getPreferences(filter: object): Observable<PreferenceRecord[]> {
    logger.debug('getPreferences(): ', filter);
    // The assertion is for the type checker only and tests nothing at run time, so callers need a
    // signed-in person first.
    return this.personApi.getPreferences(this.getCurrentUserId()!, filter);
  }

  createPreferences(preference: object): Observable<PreferenceRecord> {
    logger.debug('createPreferences(): ', preference);
    return this.personApi.createPreferences(this.getCurrentUserId()!, preference);
  }

  updateByIdPreferences(id: number, preference: object): Observable<PreferenceRecord> {
    logger.debug('updateByIdPreferences(): ', id, preference);
    return this.personApi.updateByIdPreferences(this.getCurrentUserId()!, id, preference);
  }

  destroyByIdPreferences(id: number): Observable<unknown> {
    logger.debug('destroyByIdPreferences(): ', id);
    return this.personApi.destroyByIdPreferences(this.getCurrentUserId()!, id);
  }
}
