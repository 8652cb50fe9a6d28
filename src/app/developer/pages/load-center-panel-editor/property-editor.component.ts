import { ChangeDetectionStrategy, Component, computed, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { jsonParseSafe, jsonStringifySafe } from '../../../core/util/values';
import { ChoiceFieldComponent, plainChoices } from '../../../load-center/components/choice-field.component';

/** Changes any one member of a record. What is typed is read as JSON, and as text where it is none. */
@Component({
  selector: 'app-property-editor',
  template: `
    <app-choice-field label="Target Property" [choices]="choices()" [value]="target()" (valueChange)="choose($event)" />
    <ion-input
      label="Desired Value"
      labelPlacement="stacked"
      [disabled]="!hasTarget()"
      [value]="desiredText()"
      (ionInput)="desired.set($event.detail.value ?? '')"
    />
    <ion-button expand="block" color="app-devtool" [disabled]="!hasTarget()" (click)="onSave()">Save</ion-button>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--app-space-4);
      margin: var(--app-space-5) var(--app-gutter) 0;
    }
    ion-button {
      min-height: 48px;
      margin: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceFieldComponent, IonButton, IonInput],
})
export class PropertyEditorComponent<T extends object> {
  readonly record = input<T>();
  readonly save = output<Partial<T>>();

  protected readonly target = signal('');
  /** The member's own value until something is typed. */
  protected readonly desired = signal<unknown>('');

  protected readonly choices = computed(() => plainChoices(Object.keys(this.record() ?? {})));
  protected readonly hasTarget = computed(() => this.choices().some(({ value }) => value === this.target()));
  protected readonly desiredText = computed(() => {
    const value = this.desired();
    return typeof value === 'string' ? value : jsonStringifySafe(value);
  });

  protected choose(name: string): void {
    if (name === this.target()) return;
    this.target.set(name);
    this.desired.set(this.record()?.[name as keyof T]);
  }

  protected onSave(): void {
    this.save.emit({ [this.target()]: jsonParseSafe(this.desired()) } as Partial<T>);
  }
}
