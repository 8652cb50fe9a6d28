import { booleanAttribute, ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { MatchesFooterActiveStatePipe } from '../pipes/matches-footer-active-state.pipe';
import { FooterFixedButtonsComponent, FooterProgress } from './footer-fixed-buttons.component';
import { PageHeaderComponent } from './page-header.component';

/** A page with one task between its title and the buttons that end it. Texts come translated. */
@Component({
  selector: 'app-wizard-page',
  template: `
    <ion-header
      [heading]="heading()"
      [withoutBack]="!backRoute() && !hidesBack()"
      [hidesBack]="hidesBack()"
      [isBackDisabled]="isBackDisabled()"
      [backRoute]="backRoute()"
      [backAsRoot]="backAsRoot()"
      [asksBeforeBack]="asksBeforeBack()"
      (back)="back.emit()"
    >
      <ng-content select="ion-buttons" />
    </ion-header>
    <ion-content>
      <div class="app-web" [class.above-three]="confirmText() && alternativeText() && showsCancel()">
        @if (task()) {
          <h1>{{ task() }}</h1>
        }
        @if (instruction()) {
          <p>{{ instruction() }}</p>
        }
        <ng-content />
      </div>
      @if (hasFooter() && (true | matchesFooterActiveState)) {
        <app-footer-fixed-buttons
          [confirmText]="confirmText()"
          [inlineColorButtonOne]="isConfirmDestructive() ? 'app-red-base' : 'app-green-base'"
          [alternativeText]="alternativeText()"
          [cancelText]="cancelText() || ('CANCEL' | translate)"
          [isConfirmDisabled]="isConfirmDisabled()"
          [isCancelDisabled]="isCancelDisabled()"
          [showCancel]="showsCancel()"
          [progress]="progress()"
          (confirm)="confirm.emit()"
          (alternative)="alternative.emit()"
          (cancel)="cancel.emit()"
        >
          <ng-content select="[footerStatus]" />
        </app-footer-fixed-buttons>
      }
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    .app-web {
      padding-block: var(--app-space-2) 140px; /* clears the fixed buttons */
    }
    .above-three {
      padding-bottom: 200px;
    }
    h1 {
      margin: 0 0 var(--app-space-4);
      font: var(--app-type-heading);
      text-align: center;
    }
    p {
      max-width: 22rem;
      margin: 0 auto var(--app-space-4);
      color: var(--app-text-soft);
      text-align: center;
    }
    h1 + p {
      margin-top: calc(-1 * var(--app-space-2));
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FooterFixedButtonsComponent, IonContent, MatchesFooterActiveStatePipe, PageHeaderComponent, TranslatePipe],
})
export class WizardPageComponent {
  readonly heading = input('');
  /** For a page whose header names the thing that the task is about. */
  readonly task = input('');
  readonly instruction = input('');
  /** Without it the page has no cancelling button either: a choice on it leads on. */
  readonly confirmText = input('');
  readonly isConfirmDestructive = input(false, { transform: booleanAttribute });
  /** A second action, between the confirming and the cancelling button or alone. */
  readonly alternativeText = input('');
  /** While it is set, a bar stands in the place of the cancelling button. */
  readonly progress = input<FooterProgress>();
  readonly cancelText = input('');
  readonly withoutCancel = input(false, { transform: booleanAttribute });
  readonly isConfirmDisabled = input(false, { transform: booleanAttribute });
  readonly isCancelDisabled = input(false, { transform: booleanAttribute });
  /** Where the back button leads when the page was opened alone. Without a route there is no button. */
  readonly backRoute = input('');
  readonly backAsRoot = input(false, { transform: booleanAttribute });
  /** No button shows, but the phone's own way back is heard. */
  readonly hidesBack = input(false, { transform: booleanAttribute });
  readonly isBackDisabled = input(false, { transform: booleanAttribute });
  /** Leaves it to the page, by the output `back`, what going back means. */
  readonly asksBeforeBack = input(false, { transform: booleanAttribute });

  readonly confirm = output<void>();
  readonly alternative = output<void>();
  readonly cancel = output<void>();
  readonly back = output<void>();

  private readonly hasProgress = computed(() => this.progress() !== undefined);
  protected readonly hasFooter = computed(() => !!(this.confirmText() || this.alternativeText()) || this.hasProgress());
  protected readonly showsCancel = computed(() => !!this.confirmText() && !this.withoutCancel() && !this.hasProgress());
}
