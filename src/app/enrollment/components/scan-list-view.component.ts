import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FooterProgress } from '../../ui/components/footer-fixed-buttons.component';
import { WizardPageComponent } from '../../ui/components/wizard-page.component';
import { Ticks } from '../../ui/radio-group-selection';
import { TickRow } from '../models/tick-rows';
import { EnrollmentProgressSpinnerComponent } from './enrollment-progress-spinner.component';
import { NothingFoundComponent } from './nothing-found.component';
import { TickListComponent } from './tick-list.component';

/**
 * A whole screen to choose among what a scan finds. Texts come translated. `ion-buttons` inside stand in the header;
 * other content takes the place of "No Devices Found".
 */
@Component({
  selector: 'app-scan-list-view',
  template: `
    @let isWaiting = isScanning() && waitsForScan();
    @let hasRows = rows().length > 0 && !isWaiting;
    @let showsSpinner = isScanning() && !hasRows;
    <app-wizard-page
      [heading]="heading()"
      [backRoute]="backRoute()"
      [asksBeforeBack]="asksBeforeBack()"
      [instruction]="hasRows ? summary() : isScanning() ? scanningText() : ''"
      [confirmText]="showsSpinner ? '' : ('NEXT' | translate)"
      [isConfirmDisabled]="!selection().hasSelection"
      [cancelText]="rescanText() || ('I_DONT_SEE_MY_DEVICE_SCAN_AGAIN' | translate)"
      [progress]="isScanning() && hasRows ? progress() : undefined"
      (confirm)="confirm.emit()"
      (cancel)="rescan.emit()"
      (back)="back.emit()"
    >
      <ng-content select="ion-buttons" ngProjectAs="ion-buttons" />
      @if (hasRows) {
        <app-tick-list [rows]="rows()" [selection]="selection()" />
      } @else if (isScanning()) {
        <app-enrollment-progress-spinner />
      } @else {
        <ng-content><app-nothing-found /></ng-content>
      }
    </app-wizard-page>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EnrollmentProgressSpinnerComponent,
    NothingFoundComponent,
    TickListComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class ScanListViewComponent<T> {
  readonly heading = input('');
  readonly backRoute = input('');
  readonly asksBeforeBack = input(false, { transform: booleanAttribute });
  /** Stands above the rows. */
  readonly summary = input('');
  readonly rows = input.required<readonly TickRow<T>[]>();
  readonly selection = input.required<Ticks<T>>();
  readonly isScanning = input(false);
  /** Stands above the spinner. */
  readonly scanningText = input('');
  /** Shows during a scan, once there are rows in the place of the spinner. */
  readonly progress = input<FooterProgress>('indeterminate');
  /** Nothing can be chosen until the scan has ended. */
  readonly waitsForScan = input(false, { transform: booleanAttribute });
  readonly rescanText = input('');

  readonly confirm = output<void>();
  readonly rescan = output<void>();
  readonly back = output<void>();
}
