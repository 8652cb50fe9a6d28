/*
 * Shows one row for each panel of the session, the name above the id, and opens the dashboard of
 * the row that is clicked. Without panels the list is left out and only the empty host remains.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { AppSessionService } from '../../session/app-session.service';

/** The home's panels, each leading to its dashboard. */
@Component({
  selector: 'app-panel-rows',
  template: `
    @if (!panels.isEmpty()) {
      <ion-list class="app-rows">
        @for (panel of panels.values(); track panel.id) {
          <ion-item button detail (click)="navigation.navigateForward(['/load-center/panel-dashboard', panel.id])">
            <ion-label>
              <h2>{{ panel.name }}</h2>
              <p>{{ panel.id }}</p>
            </ion-label>
          </ion-item>
        }
      </ion-list>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    ion-label h2 {
      font: var(--app-type-row);
    }
    ion-label p {
      font: var(--app-type-note);
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonItem, IonLabel, IonList],
})
export class PanelRowsComponent {
  /**
   * The reference is taken once, when the component is created, so later changes show only if they
   * happen inside this same collection.
   */
  protected readonly panels = inject(AppSessionService).residentialBreakerPanels;
  /**
   * The rows pass the route as an array, which makes the id a path segment of its own.
   */
  protected readonly navigation = inject(NavController);
}
