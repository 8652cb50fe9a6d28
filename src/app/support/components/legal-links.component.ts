import { ChangeDetectionStrategy, Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';

/** The last line of a support page. */
@Component({
  selector: 'app-legal-links',
  template: `
    <a class="app-link" routerLink="/terms">{{ 'TERMS_OF_USE' | translate }}</a>
    <span aria-hidden="true">|</span>
    <a class="app-link" routerLink="/privacy">{{ 'PRIVACY_POLICY' | translate }}</a>
  `,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      gap: var(--app-space-3);
      margin-top: auto;
      padding: var(--app-space-6) var(--app-gutter) calc(var(--app-space-5) + env(safe-area-inset-bottom));
      font: var(--app-type-note);
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [RouterLink, TranslatePipe],
})
export class LegalLinksComponent {}
