/*
 * Draws a field for each entry of a form object and writes what is typed straight into that
 * object's `values`. There is no output for it: the holder reads the texts and problems from the
 * form it passed in. A signal remembers the single-line field that has the focus, so that its
 * problem waits until the person leaves it.
 */
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { TranslatePipe } from '@ngx-translate/core';
import { TextField, TextForm } from '../../core/util/text-form';

/** The fields of a form under their labels. Buttons are the page's. */
@Component({
  selector: 'app-text-form',
  template: `
    @let values = form().values;
    @for (field of form().fields; track field.name) {
      @let label = field.label | translate;
      @let problem = problemOf(field);
      <div [class.half]="field.isHalf" [class.wrong]="problem">
        @if (field.kind === 'multiline') {
          <ion-textarea
            labelPlacement="stacked"
            autocapitalize="sentences"
            [autoGrow]="true"
            [rows]="4"
            [name]="field.name"
            [required]="!!field.isRequired"
            [label]="label"
            [placeholder]="label"
            [value]="values[field.name]"
            (ionInput)="values[field.name] = $event.detail.value ?? ''"
          />
        } @else {
          <ion-input
            labelPlacement="stacked"
            [type]="field.kind ?? 'text'"
            [autocapitalize]="field.kind || field.autocomplete === 'url' ? 'off' : 'words'"
            [autocomplete]="$any(field.autocomplete ?? 'off')"
            [name]="field.name"
            [required]="!!field.isRequired"
            [label]="label"
            [placeholder]="label"
            [value]="values[field.name]"
            (ionInput)="values[field.name] = $event.detail.value ?? ''"
            (ionFocus)="focused.set(field)"
            (ionBlur)="focused.set(undefined)"
          />
        }
        @if (problem) {
          <p role="alert">{{ problem | translate }}</p>
        }
      </div>
    }
  `,
  styleUrl: './text-form.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonInput, IonTextarea, TranslatePipe],
})
export class TextFormComponent {
  /**
   * Shared with the holder and changed in place, so a copy made beforehand doesn't see what is
   * typed.
   */
  readonly form = input.required<TextForm>();

  /**
   * On the way from one field to the next, the blur clears this before the focus sets it, so the
   * new field is the one that remains.
   */
  protected readonly focused = signal<TextField | undefined>(undefined);

  /** Nobody is told off while they are still typing. */
  protected problemOf(field: TextField): string | undefined {
    // Compares the field objects themselves, not their names. Leaving a field changes the signal,
    // which has the view checked again and lets the problem appear.
    return field === this.focused() ? undefined : this.form().problemOf(field);
  }
}
