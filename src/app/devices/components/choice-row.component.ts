import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonRadio } from '@ionic/angular/ion-radio';

/** One of several things to choose from, with its picture; a group of radio buttons around the rows holds the choice. */
@Component({
  selector: 'app-choice-row',
  template: `
    <ion-radio mode="md" labelPlacement="end" justify="start" [value]="value()">
      <div>
        <ng-content />
        <span>{{ name() }}</span>
      </div>
    </ion-radio>
  `,
  styles: `
    :host {
      display: block;
      border-bottom: 1px solid var(--app-line);
    }
    ion-radio {
      --color: var(--app-text);
      --color-checked: var(--app-led);
      width: 100%;
    }
    div {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      min-height: 68px;
    }
    span {
      overflow: hidden;
      font: var(--app-type-row);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonRadio],
})
export class ChoiceRowComponent {
  readonly value = input<number>();
  readonly name = input('');
}
