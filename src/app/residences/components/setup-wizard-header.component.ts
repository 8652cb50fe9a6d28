import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { AppSessionService } from '../../session/app-session.service';
import { CustomBackButtonComponent } from '../../ui/back/custom-back-button.component';
import { EnrollmentCloseButtonComponent } from '../../ui/components/enrollment-close-button.component';
import { ResidenceSetupWizardUtilityService } from '../services/residence-setup-wizard-utility.service';

/** The header of the wizard that makes a residence. Its close button leads back to where the wizard was started. */
@Component({
  selector: 'app-setup-wizard-header',
  template: `
    <ion-header>
      <ion-toolbar>
        @if (canGoBack() || canClose) {
          <ion-buttons slot="start">
            <app-custom-back-button [preventDefault]="true" [showContent]="canGoBack()" (back)="goBack()" />
          </ion-buttons>
        }
        @if (canClose) {
          <ion-buttons slot="end">
            <app-enrollment-close-button (click)="wizard.navigateBackToSourceContext()" />
          </ion-buttons>
        }
      </ion-toolbar>
    </ion-header>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CustomBackButtonComponent, EnrollmentCloseButtonComponent, IonButtons, IonHeader, IonToolbar],
})
export class SetupWizardHeaderComponent {
  private readonly session = inject(AppSessionService);
  protected readonly wizard = inject(ResidenceSetupWizardUtilityService);

  readonly canGoBack = input(false, { transform: booleanAttribute });
  readonly back = output<void>();

  /** Without a home there is nothing to go back to. */
  protected get canClose(): boolean {
    return !this.session.residences.isEmpty();
  }

  /** Where there is no step to go back to, the phone's key closes the wizard. */
  protected goBack(): void {
    if (this.canGoBack()) this.back.emit();
    else void this.wizard.navigateBackToSourceContext();
  }
}
