/*
 * Passes its five inputs together to the restriction service and projects the content only while
 * the answer is true. Angular creates projected content with the parent's view in either case, so
 * hiding it here doesn't keep the components inside from running.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import {
  DisplayPlatformRestriction,
  DisplayRestrictionService,
  ScreenWidthRestriction,
} from '../../core/platform/display-restriction.service';

/** Shows what stands inside it only on the given platform and window widths. */
@Component({
  selector: 'app-restricted-display',
  template: `
    @if (canDisplayContent) {
      <ng-content />
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RestrictedDisplayComponent {
  private readonly restrictions = inject(DisplayRestrictionService);

  readonly platform = input<DisplayPlatformRestriction>('all');
  readonly minWidth = input<ScreenWidthRestriction>('all');
  readonly maxWidth = input<ScreenWidthRestriction>('all');
  readonly inclusive = input(false);
  readonly inverted = input(false);

  /**
   * Asked at each check of the view; the inputs are signals, so changing one of them brings about
   * a new check.
   */
  get canDisplayContent(): boolean {
    return this.restrictions.isVisibleConfig({
      platform: this.platform(),
      minWidth: this.minWidth(),
      maxWidth: this.maxWidth(),
      inclusive: this.inclusive(),
      inverted: this.inverted(),
    });
  }
}
