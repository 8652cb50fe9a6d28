import { inject, Injectable } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { parseIntSafe } from '../../core/util/values';
import { AppPreferencesManagerService } from './app-preferences-manager.service';

const logger = getLoggerForName('ResidencePreferencesStore');

/** Remembers in the cloud which residence the person chose last. */
@Injectable({ providedIn: 'root' })
export class ResidencePreferencesStore {
  static readonly preferenceContextPrefix = 'residencePreferences$';
  static readonly lastSelectedResidenceIdKey = 'lastSelectedResidenceId';

  private readonly lastSelected = inject(AppPreferencesManagerService)
    .manager.serializationContext.createSubContext(ResidencePreferencesStore.preferenceContextPrefix)
    .createEntry(ResidencePreferencesStore.lastSelectedResidenceIdKey);

  get lastSelectedResidenceId(): number | undefined {
    return parseIntSafe(this.lastSelected.value);
  }

  /** Reads as the new id at once; a failed save costs only the memory of it at the next start. */
  set lastSelectedResidenceId(id: number) {
    this.saveLastSelectedResidenceId(id).catch((error) =>
      logger.warn('failed to set last selected Residence: ', error),
    );
  }

  /** The choice that the cloud remembers stays. */
  chooseForNow(id: number): void {
    this.lastSelected.hold(String(id));
  }

  async saveLastSelectedResidenceId(id: number): Promise<void> {
    logger.debug('saveLastSelectedResidenceId(): ', id);
    await this.lastSelected.save(String(id));
  }

  /** Asks the cloud only while no choice is known here: another phone's choice never moves this phone's home. */
  async loadLastSelectedResidenceId(): Promise<number | undefined> {
    logger.debug('loadLastSelectedResidenceId()');
    await this.lastSelected.lazyLoad();
    return this.lastSelectedResidenceId;
  }

  load(): Promise<number | undefined> {
    return this.loadLastSelectedResidenceId();
  }
}
