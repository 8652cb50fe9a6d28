/*
 * Offers a picker for the orientation and one for the size, and emits what is chosen without
 * keeping it, so the parent has to bind the new value back. The host has no box of its own, which
 * lets both fields take part directly in the parent's layout.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getPanelSizeOptions, PanelOrientation } from '../models/panel';
import { ChoiceFieldComponent, plainChoices } from './choice-field.component';

/** How a panel hangs, and how many positions it has. */
@Component({
  selector: 'app-panel-shape-fields',
  template: `
    <app-choice-field
      [label]="'ORIENTATION' | translate"
      [choices]="[
        { value: Orientation.NORMAL, label: 'STANDARD' | translate },
        { value: Orientation.REVERSE, label: 'FLIPPED' | translate },
      ]"
      [value]="orientation()"
      (valueChange)="orientationChange.emit($event)"
    />
    <app-choice-field
      [label]="sizeLabel()"
      [choices]="sizes"
      [value]="panelSize()"
      (valueChange)="panelSizeChange.emit($event)"
    />
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceFieldComponent, TranslatePipe],
})
export class PanelShapeFieldsComponent {
  /**
   * Shown exactly as given, without the translate pipe, so the parent passes finished text and not
   * a key.
   */
  readonly sizeLabel = input.required<string>();
  readonly orientation = input<number>();
  readonly panelSize = input.required<number>();
  readonly orientationChange = output<number>();
  readonly panelSizeChange = output<number>();

  /**
   * A template reaches only members of its class, so the enum has to be one for the choices to use
   * its values.
   */
  protected readonly Orientation = PanelOrientation;
  protected readonly sizes = plainChoices<number>(getPanelSizeOptions());
}
