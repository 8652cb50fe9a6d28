import { UpperCasePipe } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { isDuplicateNameError } from '../../cloud/errors';
import { IotButton } from '../../cloud/models/iot-button';
import { LoadFailureComponent } from '../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../ui/pages/page-action';
import { siblingButtonsRoute } from '../models/iot-button-routes';
import { ButtonHeaderTextPipe } from '../pipes/button-header-text.pipe';
import { FourButtonControllerManagerService } from '../services/four-button-controller-manager.service';

/** The last page on the way to a button's configuration: shows it, and saves, changes or clears it. */
@Component({
  selector: 'app-button-configuration-summary',
  template: `
    <app-wizard-page
      [backRoute]="backRoute() || siblings()"
      [backAsRoot]="backAsRoot()"
      [asksBeforeBack]="asksBeforeBack()"
      [heading]="button()?.number | buttonHeaderText | uppercase"
      [task]="'BUTTON_SUMMARY' | translate"
      [confirmText]="'SAVE' | translate"
      [cancelText]="'CLEAR_AND_START_OVER' | translate"
      [isConfirmDisabled]="!button() || isIncomplete()"
      (confirm)="onSave(button()!)"
      (cancel)="onClear(button())"
      (back)="back.emit()"
    >
      @if (didFail()) {
        <app-load-failure compact (retry)="retry.emit()" />
      }
      <ng-content select="[above]" />
      <div class="section">
        <h2>{{ section() }}</h2>
        @if (editRoute() && button(); as button) {
          <ion-button fill="clear" (click)="navigation.navigateForward([editRoute(), button.id])">
            {{ 'EDIT' | translate }}
          </ion-button>
        }
      </div>
      <ng-content />
    </app-wizard-page>
  `,
  styles: `
    :host {
      display: contents;
    }
    .section {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: 48px;
      border-bottom: 1px solid var(--app-line);
    }
    h2 {
      margin: 0;
      font: var(--app-type-title);
    }
    ion-button {
      --padding-end: 0;
      margin-inline-end: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonHeaderTextPipe, IonButton, LoadFailureComponent, TranslatePipe, UpperCasePipe, WizardPageComponent],
})
export class ButtonConfigurationSummaryComponent {
  private readonly manager = inject(FourButtonControllerManagerService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly action = pageAction();
  protected readonly navigation = inject(NavController);

  readonly button = input<IotButton>();
  readonly section = input('');
  /** Where to choose something else. The button's id follows. */
  readonly editRoute = input('');
  readonly backRoute = input('');
  readonly backAsRoot = input(false, { transform: booleanAttribute });
  readonly asksBeforeBack = input(false, { transform: booleanAttribute });
  /** There is nothing to save. */
  readonly isIncomplete = input(false, { transform: booleanAttribute });
  /** The button, or what it runs, could not be loaded. */
  readonly didFail = input(false);
  readonly save = input.required<(button: IotButton) => Promise<unknown>>();

  readonly back = output<void>();
  readonly retry = output<void>();

  protected readonly siblings = () => siblingButtonsRoute(this.button());

  /** While its controller is being added, the button leads back into that. */
  protected onSave(button: IotButton): Promise<void> {
    return this.run(
      () => this.save()(button),
      () => {
        if (!this.manager.isInitialEnrollment) return this.leave();
        this.manager.isAnyButtonConfigured = true;
        return this.leave(`/enrollment/four-button-controller/button-selection/${button.iotSwitchId}`);
      },
    );
  }

  protected async onClear(button: IotButton | undefined): Promise<void> {
    if (!button || this.action.isBusy() || !(await this.manager.promptClearIotButtonConfigurationAlert(button))) return;
    await this.run(
      () => this.manager.clearIotButtonConfiguration(button.id),
      () => this.leave(),
    );
  }

  private leave(route = this.siblings()): Promise<boolean> {
    return this.navigation.navigateBack(route);
  }

  /** Nobody leaves meanwhile to choose something else, which this save would replace when it ends. */
  private run(work: () => Promise<unknown>, done: () => unknown): Promise<void> {
    const failed = (error: unknown) =>
      isDuplicateNameError(error)
        ? this.alerts.showDuplicateNameErrorAlert()
        : this.manager.showSaveConfigurationErrorDialog(error);
    return this.action.runCovered(work, { done, failed });
  }
}
