/*
 * Draws a single large button with a title and, if given, an icon and a message, and reports its
 * click to the parent. The card neither translates nor navigates: the parent supplies finished
 * texts and decides where the choice leads.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { FlexImageComponent } from '../../ui/components/flex-image.component';

/** One of the two ways at a fork of the set-up. Texts come translated. */
@Component({
  selector: 'app-load-center-enrollment-installer-fork-card',
  template: `
    <button type="button" class="app-plate" (click)="select.emit($event)">
      @if (iconAssetPath()) {
        <span class="disc"
          ><app-flex-image height="32px" width="32px" [src]="iconAssetPath()" [color]="iconColor()"
        /></span>
      }
      <span class="title">{{ title() }}</span>
      @if (message()) {
        <span class="message">{{ message() }}</span>
      }
    </button>
  `,
  styles: `
    :host {
      display: grid;
      max-width: 28rem;
      min-height: 24vh;
      margin: 0 auto var(--app-space-3);
    }
    button {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--app-space-2);
      padding: var(--app-space-5);
    }
    button:active {
      background: var(--app-plate-rest);
    }
    .disc {
      padding: var(--app-space-3);
      background: var(--app-well);
      border-radius: 50%;
    }
    .title {
      font: var(--app-type-title);
    }
    .message {
      font: var(--app-type-note);
      color: var(--app-ink-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexImageComponent],
})
export class LoadCenterEnrollmentInstallerForkCardComponent {
  readonly title = input('');
  /**
   * When empty, the whole line is left out, so no gap remains under the title.
   */
  readonly message = input('');
  /**
   * When empty, the disc goes along with the image, and iconColor has no effect.
   */
  readonly iconAssetPath = input('');
  readonly iconColor = input('');

  /**
   * Passes on the button's own click event. The card has no disabled or busy state, so two quick
   * clicks emit twice and the parent must cope with that.
   */
  readonly select = output<MouseEvent>();
}
