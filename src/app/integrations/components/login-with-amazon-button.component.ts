/*
 * Draws a button whose whole look is an image file, picked by size, color and platform set. The
 * template passes two such files to the styles as CSS variables, one for rest and one for the
 * pressed state, while the class list sets the width limit and the placement.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AssetPathService, AssetType } from '../../ui/icons/asset-path.service';

/**
 * The keys are also the allowed values of `size`, so a new one needs a width rule in the styles
 * and image files to match.
 */
const artworks = { large: 'login-with-amazon', medium: 'login', small: 'a' };

/** Amazon's own artwork as a button. Bind the click of the element itself. */
@Component({
  selector: 'app-login-with-amazon-button',
  template: `
    <button
      type="button"
      [class]="classes()"
      [style.--artwork]="artwork('')"
      [style.--artwork-pressed]="artwork('-pressed')"
      [attr.aria-label]="'LOGIN_WITH_AMAZON' | translate"
    ></button>
  `,
  styles: `
    :host {
      display: block;
    }
    button {
      display: block;
      width: 100%;
      height: 72px;
      padding: 0;
      cursor: pointer;
      background: var(--artwork) center / contain no-repeat;
      border: 0;
    }
    button:active {
      background-image: var(--artwork-pressed);
    }
    .lwa-button-size-large {
      max-width: 2492px;
    }
    .lwa-button-size-medium {
      max-width: 1264px;
    }
    .lwa-button-size-small {
      max-width: 576px;
    }
    .lwa-button-slot-center {
      margin-inline: auto;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TranslatePipe],
})
export class LoginWithAmazonButtonComponent {
  private readonly assets = inject(AssetPathService);

  readonly size = input<keyof typeof artworks>('large');
  readonly color = input<'gold' | 'grey' | 'dark-grey'>('gold');
  /**
   * Becomes part of a class name; of its values, only "center" has a rule in the styles here.
   */
  readonly slot = input('center');
  /** With "ios" among these classes, Amazon's set for iPhones is shown. */
  readonly contentClass = input('');

  protected readonly classes = computed(
    () =>
      `lwa-button-content lwa-button-size-${this.size()} lwa-button-color-${this.color()} ` +
      `lwa-button-slot-${this.slot()} ${this.contentClass()}`,
  );

  protected artwork(state: '' | '-pressed'): string {
    // Split at white space so that only the whole word counts: "wide ios" picks the iPhone set,
    // "ios-wide" does not.
    const set = this.contentClass().split(/\s+/).includes('ios') ? 'ios' : 'android';
    // Size medium, color grey and the pressed state without "ios" give
    // amazon/buttons/android/login-grey-pressed.png.
    const file = `amazon/buttons/${set}/${artworks[this.size()]}-${this.color()}${state}.png`;
    return `url("${this.assets.getAbsolutePath(AssetType.img, file)}")`;
  }
}
