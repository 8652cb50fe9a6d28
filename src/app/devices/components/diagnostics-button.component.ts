import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { RealTimeDiagnosticsModalService } from '../../developer/services/real-time-diagnostics-modal.service';

/** Opens the live state of a record. Only developers see it. */
@Component({
  selector: 'app-diagnostics-button',
  template: `
    @if (diagnostics.canShowDeveloperOptions) {
      <ion-button expand="block" color="app-devtool" (click)="diagnostics.show(modelName(), modelId(), getRecord())">
        Real Time Diagnostics
      </ion-button>
    }
  `,
  styles: `
    ion-button {
      margin: var(--app-space-3) var(--app-gutter);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton],
})
export class DiagnosticsButtonComponent {
  protected readonly diagnostics = inject(RealTimeDiagnosticsModalService);
  readonly modelName = input.required<string>();
  readonly modelId = input.required<number>();
  readonly getRecord = input.required<() => unknown>();
}
