import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Person } from '../../cloud/models/person';
import { InputStackedLabelComponent } from '../../ui/components/input-stacked-label.component';
import { personFields } from '../models/person-fields';

/** Name, address and phone number of a person, whose record follows while somebody types. */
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
        [value]="person()[field.name] ?? ''"
        (valueChange)="person()[field.name] = $event"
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
  readonly person = input.required<Partial<Person>>();
  protected readonly fields = personFields;
}
