import { computed, Directive, input } from '@angular/core';

/** Palette colour of a label. White stands for "the text colour of the surface", which is dark on a plate. */
@Directive({ selector: '[appTextColor]', host: { '[style.color]': 'color()' } })
export class TextColorDirective {
  readonly appTextColor = input.required<string>();
  protected readonly color = computed(() => {
    const name = this.appTextColor();
    return !name || name === 'app-white-base' ? null : `var(--app-color-${name.replace(/^app-/, '')})`;
  });
}
