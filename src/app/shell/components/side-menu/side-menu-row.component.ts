/*
 * Draws one entry as an Ionic button item with icon, text and an optional badge. There is no
 * output: the click bubbles from the inner item to the host element, where the parent can listen
 * to it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';

/** An entry of a side menu; listen to its click. */
@Component({
  selector: 'app-side-menu-row',
  template: `
    <ion-item button [detail]="false">
      <ion-icon slot="start" [name]="icon()" [color]="iconColor()" aria-hidden="true" />
      <ion-label class="har-side-menu-item">{{ text() }}</ion-label>
      @if (count() !== undefined) {
        <ion-badge slot="end" mode="ios" color="app-green-base" class="har-side-menu-system-update-badge">
          {{ count() }}
        </ion-badge>
      }
    </ion-item>
  `,
  styleUrl: './side-menu-row.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonBadge, IonIcon, IonItem, IonLabel],
})
export class SideMenuRowComponent {
  readonly icon = input('');
  readonly iconColor = input('app-ocean-darken-40');
  readonly text = input('');
  /**
   * Undefined leaves the badge out, but 0 shows one, for the template compares with undefined. To
   * show no badge for zero, pass undefined.
   */
  readonly count = input<number>();
}
