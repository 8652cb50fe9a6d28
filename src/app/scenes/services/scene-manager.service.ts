/*
 * Saves, patches, opens, runs and deletes the scenes of rooms in the cloud and keeps the session's
 * scene table, with its focus, in step. A new scene takes its attributes and devices from
 * `ActivityManagerService`: it is created first, then its card preference is stored, and its
 * actions come last, since they need its id. The devices of new and of changed scenes both end in
 * `replaceSceneActions`. The `attempt` outlives a failed save, so that a repeated call goes on
 * with the same creation.
 */
import { inject, Injectable } from '@angular/core';
import { tap } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { ResidentialScene } from '../../cloud/models/residential-scene';
import { ResidentialRoomApi, ResidentialSceneApi } from '../../cloud/services';
import { RepeatableCreation } from '../../core/records/repeatable-creation';
import { getLoggerForName } from '../../core/util/logging';
import { PendingDeviceSelection } from '../../devices/models/pending-device-selection';
import { RoomManagerService } from '../../residences/services/room-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { deviceToAction } from '../models/actions';
import { ActivityIconName } from '../models/activity-icon-name';
import { ActivityManagerService } from './activity-manager.service';
import { AutomationDialogsService } from './automation-dialogs.service';
import { AutomationRuns } from './automation-runs';
import { replaceActions } from './replace-actions';
import { ScenePreferencesService } from './scene-preferences.service';

const logger = getLoggerForName('SceneManagerService');

/** Creates, changes, runs and deletes the scenes of rooms. */
@Injectable({ providedIn: 'root' })
export class SceneManagerService {
  private readonly session = inject(AppSessionService);
  private readonly sceneApi = inject(ResidentialSceneApi);
  private readonly roomApi = inject(ResidentialRoomApi);
  private readonly rooms = inject(RoomManagerService);
  private readonly activities = inject(ActivityManagerService);
  private readonly preferences = inject(ScenePreferencesService);
  private readonly notices = inject(AutomationDialogsService);
  /**
   * Initializers run from top to bottom, so `session` has to stand above this line. This is the
   * session's own table, not a copy: what is changed here shows wherever the session's scenes are
   * read.
   */
  private readonly table = this.session.residentialScenes;
  private readonly runs = new AutomationRuns({
    execute: (id) =>
      this.sceneApi.execute(id).pipe(tap((reply) => logger.debug('executeResidentialScene Result : ', reply))),
    reload: (id) => this.session.loadResidentialSceneById(id),
    tell: (run, name) => this.notices.tellRun(run, name, 'YOUR_SCENE'),
  });

  /** The scene that was saved last. Each start of the wizard brings a list of devices of its own. */
  private attempt?: { devices: IotSwitch[]; creation: RepeatableCreation<ResidentialScene> };

  // The scene in focus

  get targetScene(): ResidentialScene | undefined {
    return this.table.focus;
  }

  set targetScene(scene: ResidentialScene | undefined) {
    this.table.focus = scene;
  }

  /**
   * Null, undefined and a scene without an icon give `ALL_ON`; an empty string is still a string
   * and is returned as it is.
   */
  getCustomIcon(scene?: Partial<ResidentialScene> | null): string {
    return typeof scene?.customIcon === 'string' ? scene.customIcon : ActivityIconName.ALL_ON;
  }

  // Scenes in the cloud

  /** For a page by its address. A scene is in the residence of its room. */
  openScene(id: number): Promise<ResidentialScene> {
    return this.session.chooseResidenceOf(async () => {
      const scene = await this.session.loadResidentialSceneById(id, true);
      const roomId = scene.residentialRoomId!;
      // The room is loaded only if the session doesn't have it. Its residence is added to a copy
      // of the scene, for `chooseResidenceOf` to go by.
      const room = this.session.residentialRooms.get(roomId) ?? (await this.rooms.loadResidentialRoomById(roomId));
      return { ...scene, residenceId: room.residenceId };
    });
  }

  executeResidentialScene(sceneId: number, name?: string): Promise<void> {
    return this.runs.run(sceneId, name);
  }

  /**
   * Makes a scene of the room out of what the wizard holds, with the devices as they are at this moment. After a
   * failure call it again: nothing is made twice.
   */
  async saveNewScene(roomId: number): Promise<ResidentialScene> {
    const { pendingResidentialActivity: pending, mPendingResidentialActivityDevices: devices } = this.activities;
    // Compared by identity, not by content: the same list means a repeated try and keeps the
    // creation that was begun, while another list, even one with equal devices, starts a new one.
    // With a new creation on each call, a try after a failure could make a second scene.
    if (this.attempt?.devices !== devices) {
      this.attempt = { devices, creation: new RepeatableCreation(this.table) };
    }
    const attributes = { ...pending } as Partial<ResidentialScene>;
    const scene = await this.attempt.creation.save(attributes.name ?? null, {
      create: () => this.rooms.createResidentialRoomScene(roomId, attributes),
      update: (id) => this.patchResidentialScene(id, attributes),
      list: () => cloudCall(this.roomApi.getResidentialScenes(roomId, { include: ['residentialActions'] })),
    });
    // From here on the scene exists. If the preference or the actions fail, the call rejects with
    // the scene in focus, and the next call with the same list passes through `save` again before
    // it repeats them.
    this.targetScene = scene;
    await this.preferences.upsertNewSceneData({ id: scene.id, hideCard: false });
    await this.replaceSceneActions(scene.id, devices.map(deviceToAction));
    return scene;
  }

  async patchResidentialScene(sceneId: number, attributes: Partial<ResidentialScene>): Promise<ResidentialScene> {
    const reply = await cloudCall(this.sceneApi.patchAttributes(sceneId, attributes));
    // A row in the table wins over the reply, which is put in only when there is no row yet.
    return this.table.get(sceneId) ?? this.table.upsert(reply);
  }

  /** Sends only the named members of the scene. */
  publish(scene: ResidentialScene, ...names: (keyof ResidentialScene)[]): Promise<ResidentialScene> {
    // With the one name `customIcon` the patch is `{ customIcon: scene.customIcon }`, so newer
    // values of the other members in the cloud are not overwritten.
    return this.patchResidentialScene(scene.id, Object.fromEntries(names.map((name) => [name, scene[name]])));
  }

  async promptDeleteSceneAlertDialog(sceneId: number): Promise<boolean> {
    const isConfirmed = await this.notices.confirmDeletion('SCENE_DELETE_PROMPT_TITLE', 'SCENE_DELETE_PROMPT');
    if (isConfirmed) await this.deleteResidentialSceneById(sceneId);
    return isConfirmed;
  }

  async deleteResidentialSceneById(sceneId: number): Promise<void> {
    // The row goes only after the deletion is settled: when this line throws, the scene stays in
    // the table.
    await deleteAndMakeSure(this.sceneApi.deleteById(sceneId), () => this.sceneApi.findById(sceneId));
    this.table.removeWithFocusCheck(sceneId);
  }

  // Their actions

  /** Gives a scene exactly the actions of these selections. */
  updateManyDevicesForScene(
    selections: readonly PendingDeviceSelection[],
    sceneId: number,
  ): Promise<ResidentialAction[]> {
    return this.replaceSceneActions(
      sceneId,
      selections.map((selection) => this.activities.convertDeviceContextToSavableAction(selection, null, sceneId)),
    );
  }

  private replaceSceneActions(sceneId: number, actions: ResidentialAction[]): Promise<ResidentialAction[]> {
    return replaceActions(this.session, { api: this.sceneApi, table: this.table }, sceneId, actions);
  }
}
