/*
 * Builds the inputs for a person's details from the personFields list, so a new field is added
 * there and not in the template. Values come from the draft in PersonEditorService and each edit
 * goes back to it by field name; the component holds no values itself. A detail missing from the
 * draft shows as an empty input.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputStackedLabelComponent } from '../../ui/components/input-stacked-label.component';
import { personFields } from '../models/person-fields';
import { PersonEditorService } from '../services/person-editor.service';

/** Name, address and phone number of the signed-in person, as the page's editor has them. */
@Component({
  selector: 'app-person-fields',
  template: `
    @for (field of fields; track field.name) {
      <app-input-stacked-label
        [name]="field.name"
        [inputType]="field.type"
        [maxlength]="field.maxLength"
        [autocomplete]="field.autocomplete"
        [label]="field.text | translate"
        [placeHolder]="field.text | translate"
        [value]="editor.draft()[field.name] ?? ''"
        (valueChange)="editor.change(field.name, $event)"
      />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--app-space-4);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [InputStackedLabelComponent, TranslatePipe],
})
export class PersonFieldsComponent {
  protected readonly editor = inject(PersonEditorService);
  protected readonly fields = personFields;

  constructor() {
    // Runs once for each new instance, before the template first reads the draft.
    this.editor.load();
  }
}
