/*
 * Shows a scene as a plate with two separate buttons, one emitting `executeScene` and the other
 * `openDetails`; the card itself runs nothing. Both handlers first stop the click from bubbling,
 * so a click handler on an element around the card does not fire as well.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AssetType } from '../../ui/icons/asset-path.service';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';
import { ActivityIconName } from '../models/activity-icon-name';

/** A scene of a room: its picture runs it, the dots open its details. */
@Component({
  selector: 'app-scene-card',
  template: `
    <div class="card app-plate">
      <div class="top">
        <button
          type="button"
          class="run"
          [attr.aria-label]="'SPOKEN.RUN' | translate: { name: name() }"
          (click)="$event.stopPropagation(); executeScene.emit()"
        >
          <img alt="" [src]="customIcon() + '.svg' | assetPath: assetType()" />
        </button>
        <button
          type="button"
          class="more"
          [attr.aria-label]="'SPOKEN.DETAILS_OF' | translate: { name: name() }"
          (click)="$event.stopPropagation(); openDetails.emit()"
        ></button>
      </div>
      <div class="label">
        <span class="name">{{ name() }}</span>
        <span class="status">{{ 'ROOM_SCENE' | translate }}</span>
      </div>
    </div>
  `,
  styleUrl: '../../ui/components/plate-card.scss',
  styles: `
    .card {
      cursor: auto;
    }
    button {
      cursor: pointer;
    }
    .run {
      min-width: var(--app-touch);
      min-height: var(--app-touch);
      margin-block: -4px -5px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, TranslatePipe],
})
export class SceneCardComponent {
  /**
   * The default shows only while the holder binds nothing. A bound null or undefined replaces it
   * and leaves the label empty.
   */
  readonly name = input<string | null | undefined>('Scene Card');
  /**
   * A name without extension, as the template appends it: 'all-on' becomes 'all-on.svg' before the
   * pipe looks up the path for `assetType`.
   */
  readonly customIcon = input<string>(ActivityIconName.ALL_ON);
  readonly assetType = input<string>(AssetType.activities);
  /** Whether a scene shows at all is the holder's choice. */
  readonly showCard = input(false);

  readonly executeScene = output<void>();
  readonly openDetails = output<void>();
}
