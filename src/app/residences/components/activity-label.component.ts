/*
 * Shows an activity as a round icon beside its name, which ends in an ellipsis where space runs
 * out. The manager gives the icon's name, the template adds the file ending, and the asset pipe
 * makes the image source of it. The image has an empty alternative text because the name already
 * says what it shows.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { ResidentialActivity } from '../../cloud/models/residential-activity';
import { ActivityManagerService } from '../../scenes/services/activity-manager.service';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';

/** An activity's picture and name in one line. */
@Component({
  selector: 'app-activity-label',
  template: `
    <img alt="" [src]="manager.getActivityCustomIcon(activity()) + '.svg' | assetPath: 'activities'" />
    <span>{{ activity().name }}</span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      min-width: 0;
      min-height: 64px;
    }
    img {
      flex: none;
      box-sizing: border-box;
      width: 48px;
      height: 48px;
      padding: var(--app-space-2);
      background: var(--app-plate);
      border-radius: 50%;
    }
    span {
      overflow: hidden;
      font: var(--app-type-row);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe],
})
export class ActivityLabelComponent {
  /**
   * Not private, because the template calls it.
   */
  protected readonly manager = inject(ActivityManagerService);
  readonly activity = input.required<ResidentialActivity>();
}
