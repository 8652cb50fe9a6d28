import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A bar at the lower edge of the screen, over the tab bar. */
@Component({
  selector: 'app-landing-tabs-tour-overlay-footer',
  template: `<ng-content />`,
  styles: `
    :host {
      position: fixed;
      inset: auto 0 0;
      display: flex;
      align-items: center;
      justify-content: center;
      height: 50px;
    }
    :host(.inset) {
      bottom: var(--ion-safe-area-bottom, 0);
    }
  `,
  host: { '[class.inset]': 'inset()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LandingTabsTourOverlayFooterComponent {
  /** Keeps clear of the phone's own controls. */
  readonly inset = input(true);
}
