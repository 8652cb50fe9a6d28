import { afterNextRender, ChangeDetectionStrategy, Component, ElementRef, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { TitleCasePipe } from '../../../ui/pipes/title-case.pipe';

/** The dark panel of the tour, over the lower part of the screen, with its two buttons. */
@Component({
  selector: 'app-landing-tabs-tour-overlay',
  template: `
    <header>
      <button type="button" class="close" [attr.aria-label]="'SPOKEN.CLOSE' | translate" (click)="close.emit()">
        <app-close-icon />
      </button>
      <button type="button" (click)="advance.emit()">{{ advanceButtonText() | titlecase }}</button>
    </header>
    <ng-content />
  `,
  styleUrl: './landing-tabs-tour-overlay.component.scss',
  host: { tabindex: '-1' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CloseIconComponent, TitleCasePipe, TranslatePipe],
})
export class LandingTabsTourOverlayComponent {
  readonly advanceButtonText = input('Next');

  readonly close = output<void>();
  readonly advance = output<void>();

  constructor() {
    // Nobody asked for the tour, so a screen reader would pass it over.
    const panel = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => panel.focus({ preventScroll: true }));
  }
}
