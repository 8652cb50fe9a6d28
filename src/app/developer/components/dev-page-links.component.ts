/*
 * Lists links handed in by the parent and opens the tapped one as a forward step in Ionic's
 * navigation. It keeps no state of its own.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';

export interface DevPageLink {
  title: string;
  /** A path; it may carry a query. */
  routerLink: string;
}

/**
 * Rows are tracked by path, so a path should occur once per list.
 */
@Component({
  selector: 'app-dev-page-links',
  template: `
    <ion-list lines="full">
      @for (link of links(); track link.routerLink) {
        <ion-item button detail (click)="navigation.navigateForward(link.routerLink)">
          <ion-label>{{ link.title }}</ion-label>
        </ion-item>
      }
    </ion-list>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonItem, IonLabel, IonList],
})
export class DevPageLinksComponent {
  protected readonly navigation = inject(NavController);

  /**
   * Pass a new array to change the rows; altering the old one in place doesn't notify the signal.
   */
  readonly links = input.required<DevPageLink[]>();
}
