import { inject, Injectable } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { SerializedEntry } from '../../core/util/serialization';
import { AppPreferencesManagerService } from '../../session/account/app-preferences-manager.service';
import { AppSessionService } from '../../session/app-session.service';

const logger = getLoggerForName('ScenePreferencesService');

export interface ScenePreferenceRecord {
  /** of the scene */
  id: number;
  /** Leaves the scene's card out of the home screen. */
  hideCard: boolean;
}

/** Keeps with the signed-in person which scenes have a card on the home screen. */
@Injectable({ providedIn: 'root' })
export class ScenePreferencesService {
  private readonly session = inject(AppSessionService);
  private readonly entries = inject(AppPreferencesManagerService)
    .manager.serializationContext.createSubContext('scenePreferences$')
    .createTransformMap();

  static createKey(sceneId: number): string {
    return `scene:${sceneId}$`;
  }

  getScenePreferenceTransformById(sceneId: number): SerializedEntry<ScenePreferenceRecord | undefined> {
    return this.entries.findOrCreate<ScenePreferenceRecord>(ScenePreferencesService.createKey(sceneId));
  }

  /** What was last loaded or saved. */
  getScenePreferenceById(sceneId: number): ScenePreferenceRecord | undefined {
    return this.getScenePreferenceTransformById(sceneId).value;
  }

  loadScenePreferenceById(sceneId: number): Promise<ScenePreferenceRecord | undefined> {
    logger.debug(`loadScenePreferenceById(): ${sceneId}`);
    return this.getScenePreferenceTransformById(sceneId).load();
  }

  /** A scene without a stored preference has its card shown. */
  async loadScenePreferenceByIdOrDefault(sceneId: number): Promise<ScenePreferenceRecord> {
    return (await this.loadScenePreferenceById(sceneId)) ?? { id: sceneId, hideCard: false };
  }

  async loadScenePreferences(): Promise<void> {
    logger.debug('loadScenePreferences()');
    await Promise.all(this.session.residentialScenes.map(({ id }) => this.loadScenePreferenceById(id)));
  }

  upsertSceneData(preference: ScenePreferenceRecord): Promise<void> {
    logger.debug('upsertSceneData(): ', preference);
    return this.getScenePreferenceTransformById(preference.id).commit(preference);
  }

  /** Loads first, so that the cloud's record of it, if there is one, is changed and not doubled. */
  async upsertNewSceneData(preference: ScenePreferenceRecord): Promise<void> {
    await this.loadScenePreferenceById(preference.id);
    await this.upsertSceneData(preference);
  }
}
