/*
 * Shows the buttons of one controller during enrollment and lets each be opened for programming.
 * Entering the page marks the manager as being in the initial enrollment and opens the controller;
 * confirming ends that state and moves on to the completion page. The confirm text depends on
 * whether the manager reports a configured button.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../../core/util/values';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageLoad } from '../../../../ui/pages/page-load';
import { TitleCasePipe } from '../../../../ui/pipes/title-case.pipe';
import { FourButtonControllerControlsComponent } from '../../../components/four-button-controller-controls.component';
import { FourButtonControllerManagerService } from '../../../services/four-button-controller-manager.service';

/** Offers to program the buttons of a controller that was just added. */
@Component({
  selector: 'app-four-button-controller-enrollment-button-selection',
  template: `
    <app-wizard-page
      withoutCancel
      [heading]="'PROGRAM_YOUR_BUTTONS' | translate"
      [confirmText]="(manager.isAnyButtonConfigured ? 'DONE' : 'DO_THIS_LATER') | translate | titlecase"
      (confirm)="done()"
    >
      @if (pageLoad.didFail) {
        <app-load-failure (retry)="ionViewWillEnter()" />
      }
      <app-four-button-controller-controls
        showIcon
        [iotButtons]="buttons()"
        (selected)="navigation.navigateForward(['/button-type-selection', $event.id])"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    FourButtonControllerControlsComponent,
    LoadFailureComponent,
    TitleCasePipe,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class FourButtonControllerEnrollmentButtonSelectionPage {
  protected readonly manager = inject(FourButtonControllerManagerService);
  protected readonly navigation = inject(NavController);

  /**
   * Comes from the address as text and is converted to a number; 0 stands in until it is set.
   */
  readonly id = input(0, { transform: idFromAddress });

  protected readonly pageLoad = pageLoad();
  /**
   * Depends on the id, so another controller in the address gives other buttons.
   */
  protected readonly buttons = computed(() => this.manager.loadButtonsForSwitch(this.id()));

  ionViewWillEnter(): Promise<void> {
    // Set on each entry and before the controller is opened, because the manager is shared and
    // ReconfigureButtonSelectionPage sets the same flag to false.
    this.manager.isInitialEnrollment = true;
    // Passed as a function, so a retry reads the id anew and opens the controller again.
    return this.pageLoad.run(() => this.manager.openController(this.id()));
  }

  protected done(): void {
    // Ends the enrollment before leaving, so that a later use of the shared manager doesn't still
    // count as part of it.
    this.manager.isInitialEnrollment = false;
    this.navigation.navigateForward('/enrollment/vantra-smart/setup-complete');
  }
}
