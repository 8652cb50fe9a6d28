import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';

@Component({
  selector: 'app-expandable',
  template: `<div [style.max-height]="expanded() ? expandHeight() : '0px'" [inert]="!expanded()"><ng-content /></div>`,
  styles: `
    :host {
      display: block;
    }
    div {
      overflow: hidden;
      transition: max-height 0.3s ease-in-out;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ExpandableComponent {
  readonly expanded = input(false, { transform: booleanAttribute });
  readonly expandHeight = input('150px');
}
