/*
 * Draws a button that hands a record's name, its id and a function for reading the record to the
 * diagnostics modal service.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { RealTimeDiagnosticsModalService } from '../../ui/modals/real-time-diagnostics-modal.service';

/** Opens the live state of a record. Its page decides who sees it. */
@Component({
  selector: 'app-diagnostics-button',
  template: `
    <ion-button expand="block" color="app-devtool" (click)="diagnostics.show(modelName(), modelId(), getRecord())">
      Real Time Diagnostics
    </ion-button>
  `,
  styles: `
    ion-button {
      min-height: 48px;
      margin: var(--app-space-3) var(--app-gutter);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton],
})
export class DiagnosticsButtonComponent {
  protected readonly diagnostics = inject(RealTimeDiagnosticsModalService);
  readonly modelName = input.required<string>();
  readonly modelId = input.required<number | string>();
  /**
   * The input holds a function. The template's getRecord() only unwraps the input, so the modal
   * service receives the function itself and can read the record whenever it needs to, not just
   * the state at the time of the tap.
   */
  readonly getRecord = input.required<() => unknown>();
}
