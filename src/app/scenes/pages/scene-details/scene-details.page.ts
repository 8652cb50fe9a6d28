/*
 * Shows one scene, found by the id in the address among the session's scenes, and lets somebody
 * change its name, its card, its icon, its devices or delete it. Entering the page loads the card
 * preference, then the scene, then the devices that its actions need. An effect closes the page as
 * soon as no load is running and there is no scene. Saving the name and going back can overlap, so
 * they share the isLeaving flag, which decides whether a failed save is announced.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { runWithLateLoadingOverlay } from '../../../core/overlays/loading-overlay';
import { NameEdit } from '../../../core/util/name-edit';
import { idFromAddress } from '../../../core/util/values';
import { AppSessionService } from '../../../session/app-session.service';
import { NgHardbRealTimeWatcherDirective } from '../../../session/real-time/ng-hardb-real-time-watcher.directive';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { OnOffToggleComponent } from '../../../ui/components/on-off-toggle.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { AutomationDetailsComponent } from '../../components/automation-details.component';
import { AutomationDialogsService } from '../../services/automation-dialogs.service';
import { DeviceChoiceService } from '../../services/device-choice.service';
import { SceneManagerService } from '../../services/scene-manager.service';
import { ScenePreferenceRecord, ScenePreferencesService } from '../../services/scene-preferences.service';

/**
 * One scene of a room: its picture, its name, what it does with which device, and whether it has a card. Without the
 * scene it closes.
 */
@Component({
  selector: 'app-scene-details',
  template: `
    <hardb-real-time-watcher modelName="ResidentialScene" [modelId]="id()" />
    <ion-header asksBeforeBack (back)="goBack()" [heading]="'SCENE_DETAILS' | translate" />
    <ion-content>
      @if (scene(); as scene) {
        <div class="app-web">
          @if (preference(); as preference) {
            <div class="setting">
              {{ 'SHOW_ON_HOMER_SCREEN' | translate }}
              <app-on-off-toggle
                [isOn]="!preference.hideCard"
                [label]="'SHOW_ON_HOMER_SCREEN' | translate"
                (isOnChange)="showCard($event)"
              />
            </div>
          }
          @if (pageLoad.didFail) {
            <app-load-failure compact (retry)="ionViewWillEnter()" />
          }
          <app-automation-details
            [icon]="manager.getCustomIcon(scene)"
            [nameLabel]="'SCENE_NAME' | translate"
            [name]="name"
            [actions]="scene.residentialActions"
            [deleteText]="'DELETE_ROOM_SCENE' | translate"
            (nameBlur)="saveName()"
            (editIcon)="navigation.navigateForward(['/scene-select-icon', scene.id])"
            (manageDevices)="navigation.navigateForward(['/scenes/edit-scene-wizard', scene.id])"
            (delete)="remove()"
          />
        </div>
      } @else {
        <app-flex-overlay isLoading />
      }
    </ion-content>
  `,
  styles: `
    .setting {
      display: flex;
      align-items: center;
      min-height: 56px;
      margin-bottom: var(--app-space-4);
      border-bottom: 1px solid var(--app-line);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AutomationDetailsComponent,
    FlexOverlayComponent,
    IonContent,
    LoadFailureComponent,
    NgHardbRealTimeWatcherDirective,
    OnOffToggleComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class SceneDetailsPage {
  protected readonly manager = inject(SceneManagerService);
  protected readonly navigation = inject(NavController);
  private readonly session = inject(AppSessionService);
  private readonly preferences = inject(ScenePreferencesService);
  private readonly choice = inject(DeviceChoiceService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly loadings = inject(LoadingController);
  private readonly taps = inject(TapFailureService);
  private readonly action = pageAction();
  protected readonly pageLoad = pageLoad();

  readonly id = input(0, { transform: idFromAddress });

  /**
   * Looked up by id in the session and not kept from the load, so the page shows what the session
   * holds. It is undefined when the session has no scene with this id, and the template then shows
   * the loading overlay.
   */
  protected readonly scene = computed(() => this.session.residentialScenes.get(this.id()));
  /**
   * Undefined until the first load has brought it, and the template leaves the switch for the card
   * out until then.
   */
  protected readonly preference = signal<ScenePreferenceRecord | undefined>(undefined);
  protected readonly name = new NameEdit(this.scene, (name) =>
    // At once it would swallow the tap that took the focus from the field.
    runWithLateLoadingOverlay(this.loadings, 300, () => this.manager.patchResidentialScene(this.id(), { name })),
  );
  /** Whoever is leaving is asked about a name that wasn't saved, and needs no other notice of it. */
  private readonly isLeaving = signal(false);

  constructor() {
    effect(() => {
      // A scene that is missing during a load may still arrive, so the page waits for the end of
      // it. This check also closes the page after a deletion, once scene() is undefined, as
      // remove() itself does not navigate. A failed load closes it only if the scene is missing
      // too; otherwise the details stay, with the failure and its retry above them.
      if (!this.pageLoad.isLoading && !this.scene()) this.leave();
    });
  }

  async ionViewWillEnter(): Promise<void> {
    // The three steps run one after the other, and a failure in one skips the rest. The devices
    // come last because they are taken from the actions of the opened scene. The retry button
    // calls this method again, so all three are repeated.
    await this.pageLoad.run(async () => {
      this.preference.set(await this.preferences.loadScenePreferenceByIdOrDefault(this.id()));
      const scene = await this.manager.openScene(this.id());
      await this.choice.ensureDevices(scene.residentialActions);
    });
  }

  protected showCard(isShown: boolean): Promise<void> {
    // Kept before the signal is overwritten, as it is what the switch goes back to when the save
    // fails.
    const former = this.preference();
    // The switch says whether the card is shown, the record says whether it is hidden, hence the
    // negation: switching off gives isShown false and stores hideCard true.
    const preference = { id: this.id(), hideCard: !isShown };
    // Set before the save has finished, so the switch follows the tap at once.
    this.preference.set(preference);
    return this.taps.watch(this.preferences.upsertSceneData(preference), () => this.preference.set(former));
  }

  protected async saveName(): Promise<void> {
    // Read before the wait, so that the notice names the text as it was when the save began, even
    // if typing goes on meanwhile.
    const name = this.name.value;
    try {
      await this.name.save(() => this.notices.tellSaved(name));
    } catch (error) {
      // Asked after the failure and not before the save, because goBack() may have set the flag
      // while the save was running.
      if (!this.isLeaving()) await this.notices.tellSaveFailed(error);
    }
  }

  /** The tap that leads here may also have started the save of the name. */
  protected async goBack(): Promise<void> {
    // Must come before the first wait below. A save that fails while isSaved() is pending would
    // otherwise show its own notice on top of the question about discarding.
    this.isLeaving.set(true);
    // The question is put only when isSaved() answers false. A saved name leads straight out, and
    // so does the consent to discard an unsaved one.
    if ((await this.name.isSaved()) || (await this.notices.confirmDiscard('SCENE_CONFIRM_LEAVE', { dark: true }))) {
      this.leave();
    } else {
      // Whoever stays needs the notices about failed saves again.
      this.isLeaving.set(false);
    }
  }

  protected remove(): Promise<void> {
    return this.action.run(() => this.manager.promptDeleteSceneAlertDialog(this.id()));
  }

  private leave(): void {
    // Goes to a fixed address and not to the previous page, so it ends in the same place however
    // the page was reached.
    this.navigation.navigateBack('/landing-tabs/devices');
  }
}
