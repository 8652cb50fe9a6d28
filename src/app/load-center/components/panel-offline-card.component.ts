/*
 * Shows a translated card saying that the load center is offline and opens the offline help page
 * when the card is clicked.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ConflictResolutionCardComponent } from './conflict-resolution-card.component';

/** Stands beside what an offline panel reported last, and leads to the help. */
@Component({
  selector: 'app-panel-offline-card',
  template: `
    <app-conflict-resolution-card
      [title]="'LOAD_CENTER_IS_OFFLINE' | translate"
      [useDefaultMargins]="false"
      (click)="navigation.navigateForward('/load-center/panel-help-offline')"
    />
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ConflictResolutionCardComponent, TranslatePipe],
})
export class PanelOfflineCardComponent {
  /**
   * The template calls it, so it can't be private. Navigating forward keeps the current page on
   * the stack, so going back returns to it.
   */
  protected readonly navigation = inject(NavController);
}
