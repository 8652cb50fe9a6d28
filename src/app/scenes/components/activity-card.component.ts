/*
 * Draws one activity as a card with two separate buttons and leaves the acting to its parent. The
 * buttons are siblings, not nested, so a click on the dots doesn't also run the activity. Both
 * outputs carry no value, which means the parent has to know which activity the card stands for.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';
import { ActivityIconName } from '../models/activity-icon-name';

/** An activity of the home: its picture runs it, the dots open its details. */
@Component({
  selector: 'app-activity-card',
  template: `
    <div class="card app-plate">
      <button
        type="button"
        class="more"
        [attr.aria-label]="'SPOKEN.DETAILS_OF' | translate: { name: name() }"
        (click)="more.emit()"
      >
        <ion-icon name="md-more" aria-hidden="true" />
      </button>
      <button
        type="button"
        class="run"
        [attr.aria-label]="'SPOKEN.RUN' | translate: { name: name() }"
        (click)="run.emit()"
      >
        <img alt="" [src]="customIcon() + '.svg' | assetPath: 'activities'" />
      </button>
      <span class="name">{{ name() }}</span>
    </div>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    .card {
      position: relative;
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      min-height: 140px;
      height: 100%;
      padding: var(--app-space-4) var(--app-space-3);
      box-sizing: border-box;
    }
    button {
      display: grid;
      place-items: center;
      padding: 0;
      color: inherit;
      background: none;
      border: 0;
      border-radius: var(--app-radius-plate);
      cursor: pointer;
    }
    .more {
      position: absolute;
      inset: 2px 0 auto auto;
      width: var(--app-touch);
      height: var(--app-touch);
      font-size: 22px;
      color: var(--ion-text-color-step-200);
    }
    .run {
      width: 72px;
      height: 72px;
    }
    .run:active {
      background: var(--app-plate-rest);
    }
    img {
      height: 48px;
    }
    .name {
      max-width: 100%;
      font: var(--app-type-name);
      text-align: center;
      overflow-wrap: anywhere;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, IonIcon, TranslatePipe],
})
export class ActivityCardComponent {
  /**
   * Shown under the picture and also put into the spoken labels of both buttons. The picture
   * itself has an empty `alt`, because its button's label already speaks for it.
   */
  readonly name = input<string | null | undefined>('');
  /**
   * A file name without its ending: the template adds `.svg` before `assetPath` resolves it under
   * `activities`, so `lamp` is looked up as `lamp.svg`. The default applies when the parent binds
   * nothing.
   */
  readonly customIcon = input<string>(ActivityIconName.ALL_ON);

  readonly run = output<void>();
  /**
   * Asks for the details; the card opens nothing itself.
   */
  readonly more = output<void>();
}
