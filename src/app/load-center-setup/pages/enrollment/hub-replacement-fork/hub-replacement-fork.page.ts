/*
 * Lets the person choose between adding a panel and replacing the hub of an existing one. A new
 * panel initializes the Bluetooth enrollment and then moves to the preflight step. A replacement
 * first needs to know which panel is meant: the page settles that from the session's panels, with
 * an action sheet if there are several, and hands the panel to the flow router.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialBreakerPanel } from '../../../../cloud/models/residential-breaker-panel';
import { AlertButtonRole } from '../../../../core/util/alert-button-role';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { EnrollmentStartupFlowRouterService } from '../../../../enrollment/services/enrollment-startup-flow-router.service';
import { AppSessionService } from '../../../../session/app-session.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { injectTranslate } from '../../../../ui/language/inject-translate';
import { pageAction } from '../../../../ui/pages/page-action';
import { AssetPathPipe } from '../../../../ui/pipes/asset-path.pipe';
import { LoadCenterEnrollmentInstallerForkCardComponent } from '../../../components/load-center-enrollment-installer-fork-card.component';
import { setupPage } from '../../../models/enrollment-flow';
import { LoadCenterCompositeEnrollmentApiService } from '../../../services/load-center-composite-enrollment-api.service';

/** In a home that has a panel, a new hub is either a further panel or a replacement. */
@Component({
  selector: 'app-load-center-enrollment-hub-replacement-fork',
  template: `
    <app-wizard-page backRoute="/landing-tabs" backAsRoot [instruction]="'LOAD_CENTER_INSTALL_OR_REPLACE' | translate">
      <ion-buttons appLeaveSetup />
      <app-load-center-enrollment-installer-fork-card
        [title]="'SET_UP_NEW_PANEL' | translate"
        [iconAssetPath]="'hlc-add-panel.svg' | assetPath: 'icon'"
        (select)="onNewLoadCenterSetupSelected()"
      />
      <app-load-center-enrollment-installer-fork-card
        [title]="'REPLACE_EXISTING_SMART_HUB' | translate"
        [iconAssetPath]="'hlc-replace-smart-hub.svg' | assetPath: 'icon'"
        (select)="onSmartHubReplacementSelected()"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    LeaveSetupButtonComponent,
    LoadCenterEnrollmentInstallerForkCardComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterEnrollmentHubReplacementForkPage {
  private readonly api = inject(LoadCenterCompositeEnrollmentApiService);
  private readonly flows = inject(EnrollmentStartupFlowRouterService);
  private readonly panels = inject(AppSessionService).residentialBreakerPanels;
  private readonly sheets = inject(ActionSheetController);
  private readonly translate = injectTranslate();
  private readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });

  /** Begins afresh: the person may have come back from a replacement. */
  protected onNewLoadCenterSetupSelected(): Promise<void> {
    // The move forward sits in done, so the preflight step opens only after the initialization has
    // succeeded and finds the flow already set up.
    return this.action.run(() => this.api.initializeForFullBleEnrollmentFlow(), {
      done: () => this.navigation.navigateForward(setupPage('preflight-setup')),
    });
  }

  protected onSmartHubReplacementSelected(): Promise<void> {
    // The choice may end without a panel. That is not an error: done then starts no replacement
    // and the person stays on this page.
    return this.action.run(() => this.choosePanel(), {
      done: (panel) => panel && this.flows.startReplacementWizardForBreakerPanel(panel),
    });
  }

  /** The cloud deletes the record of the replaced hub, so among several panels the app never guesses. */
  private async choosePanel(): Promise<ResidentialBreakerPanel | undefined> {
    // With none or one there is nothing to ask. A sole panel is taken without a sheet, and the
    // sheet opens from two panels on.
    if (this.panels.size() <= 1) return this.panels.head();
    // A panel without a name is listed by its id. The button carries the id in any case, so two
    // panels that are both called Garage still lead to different records.
    const sheet = await this.sheets.create({
      buttons: [
        ...this.panels.map(({ id, name }) => ({ text: name || id, data: id })),
        { text: this.translate('CANCEL'), role: AlertButtonRole.CANCEL },
      ],
    });
    // Presenting resolves once the sheet is shown, not when it is answered, so the choice has to
    // be awaited separately through its dismissal.
    await sheet.present();
    // The cancel button and a tap on the backdrop carry no id, so the lookup runs with undefined.
    // Whatever finds no panel here ends the replacement quietly.
    return this.panels.get((await sheet.onDidDismiss<string>()).data);
  }
}
