/*
 * Finds the positions that several breakers of the panel in focus share, and writes the person's
 * choices. The pages get the groups from here, set a resolution id in each and hand them back for
 * publishing. Groups are a picture of the moment when they were made, so publishing first syncs
 * the setup service and compares each breaker with its position there. Writing goes through the
 * setup service, blinking through the manager.
 */
import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { cancelButton, confirmButton, DialogService } from '../../core/overlays/dialog.service';
import { mapAsync } from '../../core/util/async';
import { sanitizePanelSize } from '../../load-center/models/panel';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { WizardEndService } from '../../ui/back/wizard-end.service';
import { BREAKER_RESOLUTION_ID_UNSET, BreakerConflictGroup, initializeConflictGroups } from '../models/conflict-groups';
import { LoadCenterEnrollmentUtilityService } from './load-center-enrollment-utility.service';

export type ConflictGroup = BreakerConflictGroup<ResidentialBreaker>;

/** Leaves at most one breaker on each position of the chosen panel. */
@Injectable({ providedIn: 'root' })
export class BreakerPositionConflictWizardUtilityService {
  private readonly panels = inject(AppSessionService).residentialBreakerPanels;
  private readonly manager = inject(LoadCenterManagerService);
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly navigation = inject(NavController);
  private readonly wizardEnd = inject(WizardEndService);
  private readonly dialogs = inject(DialogService);

  startWizardForPanelId(panelId: string): Promise<boolean> {
    // The pages find their panel through the focus, so it has to be set before the first one
    // opens.
    this.panels.setFocusByKey(panelId);
    return this.navigation.navigateForward('/load-center/position-conflict-wizard/preflight');
  }

  createConflictGroupsForTargetPanel(): ConflictGroup[] {
    const panel = this.panels.focus;
    // No panel in focus means no conflicts, and the preflight page then offers to finish.
    if (!panel) return [];
    const breakers = this.manager.getCachedDisplayableBreakersByPanelId(panel.id);
    return initializeConflictGroups(sanitizePanelSize(panel.panelSize), breakers);
  }

  /**
   * Of two groups that place the same breaker the later one decides. One that clears its position leaves those in place,
   * and nobody loses a position that somebody else has given out anew meanwhile.
   */
  async publishAllConflictResolutions(groups: readonly ConflictGroup[]): Promise<void> {
    // Has to come first: the check for breakers still in place reads the setup service, which
    // would otherwise hold an older state of the panel.
    this.setup.syncToSessionPanelState(this.panelId);
    // A group with a winner is written in any case. One to be cleared is written only while it is
    // still a conflict: if "a" and "b" shared 5 and "a" has since moved to 9, "b" is alone and
    // keeps 5.
    const open = groups.filter(
      (group) => group.resolutionId !== BREAKER_RESOLUTION_ID_UNSET || this.findThoseInPlace(group).length > 1,
    );
    // Collected from all groups before anything is written. If a two-pole breaker on 3 and 5 wins
    // position 3 and position 5 is to be cleared, the second group must not take away what the
    // first has given.
    const placedIds = groups.map(({ resolutionId }) => resolutionId);
    await mapAsync(open, (group) => this.publishConflictResolution(group, placedIds));
  }

  /** At most one breaker of a group blinks. */
  async toggleBreakerIdentify(group: ConflictGroup, breakerId: string): Promise<void> {
    await this.manager.toggleBreakerIdentifyStateById(breakerId);
    // The switch may just have turned the light off, and then there is nothing to silence.
    if (!this.manager.isBreakerIdentifying(breakerId)) return;
    const others = group.breakers.filter(({ id }) => id !== breakerId);
    // Sent to all the others without asking whether they blink.
    await mapAsync(others, ({ id }) => this.manager.setBreakerIdentifyStateById(id, false));
  }

  ejectActiveFlow(): Promise<boolean> {
    this.wizardEnd.end();
    return this.navigation.navigateBack(['/load-center/panel-breakers', this.panelId]);
  }

  /** False when the person stays. */
  async ejectActiveFlowWithConfirmation(): Promise<boolean> {
    const wantsToLeave = await this.dialogs.ask({
      header: 'BREAKER_POSITION_CONFLICTS_NOT_RESOLVED',
      subHeader: 'BREAKER_POSITION_CONFLICTS_NOT_RESOLVED_MESSAGE',
      buttons: [cancelButton(), confirmButton('YES_EXIT_SETUP')],
    });
    // A "no" gives false without ending anything, so the caller knows that the person is still
    // there.
    return wantsToLeave && this.ejectActiveFlow();
  }

  /** Whether the person wants to resolve the conflict now. */
  showPositionConflictResolutionConfirmationPrompt(position: number): Promise<boolean> {
    return this.dialogs.ask({
      header: 'POSITIONING_CONFLICT',
      subHeader: { key: 'POSITION_IS_SHARED_MESSAGE', params: { position } },
      buttons: [cancelButton('DO_THIS_LATER'), confirmButton('RESOLVE')],
    });
  }

  showConflictResolutionErrorDialog(): Promise<HTMLIonAlertElement> {
    return this.dialogs.tell({
      header: 'ERROR',
      subHeader: 'BREAKER_CONFLICT_RESOLUTION_SAVE_FAILED',
      buttons: [confirmButton('OKAY')],
    });
  }

  private get panelId(): string {
    return this.panels.focusKey ?? '';
  }

  /** The winner goes where it was when the groups were made: an earlier group may have taken its position since. */
  private publishConflictResolution(group: ConflictGroup, placedIds: string[]): Promise<unknown> {
    // Uses the breaker's own position, not that of the group: a two-pole breaker at 3 that wins
    // the group of 5 goes to 3. If the group of 3 was given to "a" just before, this puts the
    // two-pole breaker back and "a" loses its place. Nobody is found when the position is to be
    // cleared.
    const winner = group.breakers.find(({ id }) => id === group.resolutionId);
    return winner
      ? this.setup.updateBreakerPosition(winner.id, winner.position)
      : this.setup.clearBreakerPositions(this.findThoseInPlace(group).filter(({ id }) => !placedIds.includes(id)));
  }

  private findThoseInPlace({ breakers }: ConflictGroup): ResidentialBreaker[] {
    // Compares where a breaker is now with where it was when the group was made. One that is no
    // longer known has no position to match and so isn't in place.
    return breakers.filter(({ id, position }) => this.setup.breakers.get(id)?.position === position);
  }
}
