/*
 * Finds the breakers of the panel in focus that have no valid position and steers the person
 * between the wizard's pages, the settings of a breaker and the way out. The panel comes from the
 * focus in the session, which the start sets and everything after it reads. A flag tells other
 * pages whether the wizard is running: starting it or opening a breaker's settings raises it, and
 * leaving lowers it.
 */
import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { cancelButton, confirmButton, DialogService } from '../../core/overlays/dialog.service';
import { isValidPanelPosition, sanitizePanelSize } from '../../load-center/models/panel';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { WizardEndService } from '../../ui/back/wizard-end.service';

/** Leads to the settings page of each breaker of the chosen panel that has no position. It writes nothing itself. */
@Injectable({ providedIn: 'root' })
export class BreakerPositionAssignmentWizardUtilityService {
  /**
   * Shared with the rest of the session, so a change of focus elsewhere also changes which panel
   * this service works on.
   */
  private readonly panels = inject(AppSessionService).residentialBreakerPanels;
  private readonly manager = inject(LoadCenterManagerService);
  private readonly navigation = inject(NavController);
  private readonly wizardEnd = inject(WizardEndService);
  private readonly dialogs = inject(DialogService);
  /**
   * Lives in memory only and is lost on a reload, unlike the route.
   */
  private isRunning = false;

  /** While it is, a breaker's settings page returns to the wizard. */
  get isActive(): boolean {
    return this.isRunning;
  }

  getUnPositionedBreakers(): ResidentialBreaker[] {
    const panel = this.panels.focus;
    // Without a panel in focus nothing counts as unpositioned, so the exit asks no question
    // either.
    if (!panel) return [];
    // The size may be missing from the panel; positions are then judged against the size that this
    // function gives instead.
    const panelSize = sanitizePanelSize(panel.panelSize);
    return this.manager
      .getCachedDisplayableBreakersByPanelId(panel.id)
      .filter(({ position }) => !isValidPanelPosition(panelSize, position));
  }

  startWizardForPanelId(panelId: string): Promise<boolean> {
    // Before navigating, because the page that opens looks up its breakers through the focus.
    this.panels.setFocusByKey(panelId);
    this.isRunning = true;
    return this.navigation.navigateForward('/load-center/position-assignment-wizard/preflight');
  }

  showBreakerSettings(breakerId: string): Promise<boolean> {
    this.isRunning = true; // after a reload nobody has started the wizard
    return this.navigation.navigateForward([...this.breakersPage, 'breaker-settings', breakerId]);
  }

  navigateBackToUnPositionedBreakers(): Promise<boolean> {
    return this.navigation.navigateBack('/load-center/position-assignment-wizard/resolver');
  }

  reset(): void {
    this.isRunning = false;
  }

  /** Asks first while breakers are left without a position. False when the person stays. */
  async ejectActiveFlowWithConfirmationAndStateCheck(): Promise<boolean> {
    // The question comes only if breakers are left. With two left and a "no", the result is false
    // and the flag stays up; with none left the wizard ends at once.
    if (this.getUnPositionedBreakers().length && !(await this.showEjectFlowConfirmationPrompt())) return false;
    return this.ejectActiveFlow();
  }

  ejectActiveFlow(): Promise<boolean> {
    // Lowered before leaving, so that settings opened later from the panel don't lead back into
    // the wizard.
    this.reset();
    this.wizardEnd.end();
    return this.navigation.navigateBack(this.breakersPage);
  }

  private get breakersPage(): string[] {
    return ['/load-center/panel-breakers', this.panels.focusKey ?? ''];
  }

  private showEjectFlowConfirmationPrompt(): Promise<boolean> {
    return this.dialogs.ask({
      header: 'BREAKER_POSITION_CONFLICTS_NOT_RESOLVED',
      subHeader: 'SOME_BREAKERS_ARE_UNPOSITIONED',
      buttons: [cancelButton(), confirmButton('YES_EXIT_SETUP')],
    });
  }
}
