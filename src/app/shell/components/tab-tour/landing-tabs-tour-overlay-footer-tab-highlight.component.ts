/*
 * Composes one step of the tour: the texts on top, and below them a fixed bar with a ringed icon.
 * The inputs are only handed on: title and message to the content, the icon's name to the ring,
 * the offset to the grid. The grid is set to four columns, so the ring stands over a button only
 * while the tab bar shows four equally wide ones. The host's lower margin repeats the bar's height
 * of 50px plus the safe area, so both have to change together.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IconComponent } from '../../../ui/components/icon.component';
import { LandingTabsTourOverlayContentComponent } from './landing-tabs-tour-overlay-content.component';
import { LandingTabsTourOverlayFooterComponent } from './landing-tabs-tour-overlay-footer.component';
import { LandingTabsTourOverlayFooterGridComponent } from './landing-tabs-tour-overlay-footer-grid.component';

/** Explains a button of the tab bar and rings it. */
@Component({
  selector: 'app-landing-tabs-tour-overlay-footer-tab-highlight',
  template: `
    <app-landing-tabs-tour-overlay-content [title]="title()" [message]="message()" />
    <app-landing-tabs-tour-overlay-footer>
      <app-landing-tabs-tour-overlay-footer-grid [offset]="offset()" [columnCount]="4">
        <div class="ring"><app-icon [name]="iconName()" /></div>
      </app-landing-tabs-tour-overlay-footer-grid>
    </app-landing-tabs-tour-overlay-footer>
  `,
  styles: `
    /* Large text scrolls above the ring. */
    :host {
      overflow-y: auto;
      margin-bottom: calc(50px + var(--ion-safe-area-bottom, 0px));
    }
    .ring {
      display: grid;
      place-items: center;
      box-sizing: border-box;
      width: 38px;
      height: 38px;
      background: var(--app-plate);
      border: 3px solid var(--app-led);
      border-radius: 50%;
    }
    app-icon {
      width: 24px;
      height: 24px;
      font-size: 15px; /* the picture inside is never smaller than its text */
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IconComponent,
    LandingTabsTourOverlayContentComponent,
    LandingTabsTourOverlayFooterComponent,
    LandingTabsTourOverlayFooterGridComponent,
  ],
})
export class LandingTabsTourOverlayFooterTabHighlightComponent {
  readonly title = input('');
  readonly message = input('');
  /**
   * Shown inside the ring, which is drawn on an opaque-capable plate of its own, so it has to be
   * the icon of the button at `offset`.
   */
  readonly iconName = input('');
  /** The button's place in the tab bar, from 0. */
  readonly offset = input(0);
}
