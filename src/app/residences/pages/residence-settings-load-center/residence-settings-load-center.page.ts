import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { parseIntSafe } from '../../../core/util/values';
import { EnrollmentStartupFlowRouterService } from '../../../enrollment/services/enrollment-startup-flow-router.service';
import { AppSessionService } from '../../../session/app-session.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';

/** What can be done about the breaker panel of a residence. */
@Component({
  selector: 'app-residence-settings-load-center',
  template: `
    <ion-header
      [backRoute]="'/residence-settings/dashboard/' + home()"
      [heading]="'LOAD_CENTER_WITHOUT_HARLUND' | translate"
    />
    <ion-content>
      <div class="app-web">
        <app-transparent-outline-button
          color="app-red-base"
          [text]="'FACTORY_RESET' | translate"
          (select)="wizards.startLoadCenterBleFactoryResetWizard()"
        />
      </div>
    </ion-content>
  `,
  styles: `
    .app-web {
      padding-top: var(--app-space-5);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeaderComponent, TranslatePipe, TransparentOutlineButtonComponent],
})
export class ResidenceSettingsLoadCenterPage {
  private readonly session = inject(AppSessionService);
  protected readonly wizards = inject(EnrollmentStartupFlowRouterService);

  /** As the address has it; anything but a number stands for the chosen residence. */
  readonly residenceId = input('');
  protected readonly home = computed(() => parseIntSafe(this.residenceId()) ?? this.session.residenceId);
}
