import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Parts two ways of going on. */
@Component({
  selector: 'app-or-break',
  template: `<span
    ><ng-content>{{ 'OR' | translate | uppercase }}</ng-content></span
  >`,
  styles: `
    :host {
      display: flex;
      align-items: center;
      height: 30px;
      margin: var(--app-space-2);
      font: var(--app-type-micro);
    }
    :host::before,
    :host::after {
      content: '';
      flex: 1;
      height: 2px;
      background: var(--app-line);
    }
    span {
      width: 40px;
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TranslatePipe, UpperCasePipe],
})
export class OrBreakComponent {}
