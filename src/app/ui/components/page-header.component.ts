import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { defineCustomElement } from '@ionic/core/components/ion-header.js';
import { CustomBackButtonComponent } from '../back/custom-back-button.component';

/**
 * A page's header with its back button and title; `ion-buttons` inside stand at its end. It is the header element itself
 * and not one around it, because the movement from page to page looks for headers right below the page.
 */
@Component({
  selector: 'ion-header[heading]',
  template: `
    <ion-toolbar>
      @if (!withoutBack()) {
        <ion-buttons slot="start">
          <app-custom-back-button
            [id]="heading()"
            [fallbackRouterLink]="backRoute()"
            [fallbackAsRoot]="backAsRoot()"
            [showContent]="!hidesBack()"
            [disabled]="isBackDisabled()"
            [disableBackEventListener]="isBackDisabled()"
            [preventDefault]="asksBeforeBack()"
            (back)="back.emit()"
          />
        </ion-buttons>
      }
      <ion-title
        ><span>{{ heading() }}</span></ion-title
      >
      <ng-content />
    </ion-toolbar>
    @if (subheading() !== undefined) {
      <ion-toolbar class="second-line">
        <div>{{ subheading() }}</div>
      </ion-toolbar>
    }
  `,
  styles: `
    .second-line {
      --min-height: var(--app-space-6);

      div {
        overflow: hidden;
        padding-inline: var(--app-gutter);
        font: var(--app-type-row);
        color: var(--app-text-soft);
        text-align: center;
        text-overflow: ellipsis;
        white-space: nowrap;
      }
    }
    /* A long title takes a second line before it is cut; large letters stay so small that "Actualizaciones" fits. */
    ion-title span {
      display: -webkit-box;
      overflow: hidden;
      font-size: min(1em, (100vw - 180px) / 8);
      line-height: 1.2;
      white-space: normal;
      overflow-wrap: anywhere;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CustomBackButtonComponent, IonButtons, IonTitle, IonToolbar],
})
export class PageHeaderComponent {
  readonly heading = input('');
  /** A second line. An empty one keeps its room. */
  readonly subheading = input<string>();
  readonly withoutBack = input(false, { transform: booleanAttribute });
  /** No button shows, but the phone's own way back is heard. */
  readonly hidesBack = input(false, { transform: booleanAttribute });
  readonly isBackDisabled = input(false, { transform: booleanAttribute });
  /** Where the back button leads when the page was opened alone. */
  readonly backRoute = input('');
  /** Leads there as to a new beginning, with nothing to go back to. */
  readonly backAsRoot = input(false, { transform: booleanAttribute });
  /** Leaves it to the page, by the output `back`, what going back means. */
  readonly asksBeforeBack = input(false, { transform: booleanAttribute });
  readonly back = output<void>();

  constructor() {
    defineCustomElement();
  }
}
