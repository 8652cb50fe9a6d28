import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';

/** What is marked `picture` beside the other content; above it where the window is narrow. */
@Component({
  selector: 'app-picture-band',
  template: `
    <div class="app-web-wide" [class.picture-right]="isPictureRight()" [class.wide-picture]="isPictureWide()">
      <div class="picture"><ng-content select="[picture]" /></div>
      <div><ng-content /></div>
    </div>
  `,
  styleUrl: './picture-band.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PictureBandComponent {
  readonly isPictureRight = input(false, { transform: booleanAttribute });
  /** Seven twelfths instead of a half. */
  readonly isPictureWide = input(false, { transform: booleanAttribute });
}
