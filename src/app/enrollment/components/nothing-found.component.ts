import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IllustrationComponent } from '../../ui/components/illustration.component';

/** Says that a search or a call reached nothing. An empty key leaves its line out; buttons inside follow the words. */
@Component({
  selector: 'app-nothing-found',
  template: `
    <app-illustration name="communication-error" [size]="size()" />
    <div role="status">
      @if (titleKey()) {
        <h2 [innerHTML]="titleKey() | translate"></h2>
      }
      @if (messageKey()) {
        <p>{{ messageKey() | translate }}</p>
      }
    </div>
    <ng-content />
  `,
  styleUrl: './wizard-text.scss',
  styles: `
    :host {
      display: block;
    }
    app-illustration {
      margin-bottom: var(--app-space-4);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, TranslatePipe],
})
export class NothingFoundComponent {
  /** Its text may hold markup. */
  readonly titleKey = input('NO_DEVICES_FOUND');
  readonly messageKey = input('NO_DEVICES_FOUND_DESCRIPTION');
  readonly size = input('lg');
}
