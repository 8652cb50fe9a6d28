import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ConnectionReturn } from '../../core/connection-return';

/**
 * Says that a load failed and offers another try, which it makes by itself when the connection is back. It takes the
 * place of what is missing.
 */
@Component({
  selector: 'app-load-failure',
  template: `
    <span role="status">{{ text() | translate }}</span>
    <ion-button
      [color]="compact() ? undefined : 'app-green-base'"
      [fill]="compact() ? 'clear' : 'outline'"
      (click)="$event.stopPropagation(); retry.emit()"
    >
      <span [class.app-link]="compact()">{{ 'TRY_AGAIN' | translate }}</span>
    </ion-button>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
      text-align: center;
    }
    :host(.compact) {
      font: var(--app-type-note);
    }
    :host(:not(.compact)) {
      flex-direction: column;
      gap: var(--app-space-4);
      padding: var(--app-space-6) var(--app-gutter);
    }
  `,
  host: { '[class.compact]': 'compact()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, TranslatePipe],
})
export class LoadFailureComponent {
  /** The key of the sentence that names what is missing. */
  readonly text = input('GENERIC_ERROR');
  /** One small line, beside content that stays. */
  readonly compact = input(false, { transform: booleanAttribute });

  readonly retry = output<void>();

  constructor() {
    inject(ConnectionReturn)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.retry.emit());
  }
}
