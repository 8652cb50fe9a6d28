/*
 * Shows the signed-in person as the first row and, below, the users that ResidenceManagerService
 * holds in residenceUsers. The rows change nothing themselves: a tap emits editSelf or edit, and
 * the parent decides what follows. A user's row is titled by fullNameOf when the user has a person
 * with a first name, otherwise by the e-mail address, so an invitation without a person still has
 * a title.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import type { Person } from '../../../cloud/models/person';
import { describeAccess, fullNameOf, ResidenceUser } from '../../models/residence-users';
import { ResidenceManagerService } from '../../services/residence-manager.service';

/** The signed-in person, and everybody with whom they share their residences. */
@Component({
  selector: 'app-user-rows',
  template: `
    @let statusWords = { active: 'CONFIRMED' | translate, pending: 'PENDING' | translate };
    <ion-list class="app-rows">
      <ion-item button detail (click)="editSelf.emit()">
        <ion-label>{{ person().firstName }} {{ person().lastName }} ({{ 'ME' | translate }})</ion-label>
      </ion-item>
      @for (user of residences.residenceUsers; track user.email) {
        <ion-item button detail (click)="edit.emit(user)">
          <ion-label>
            {{ user.person?.firstName ? fullNameOf(user) : user.email }}
            <p>{{ describeAccess(user, statusWords) }}</p>
          </ion-label>
        </ion-item>
      }
    </ion-list>
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonItem, IonLabel, IonList, TranslatePipe],
})
export class UserRowsComponent {
  protected readonly residences = inject(ResidenceManagerService);
  /**
   * A template reaches the members of its class but not the imports of its module, so the two
   * imported functions are made fields here.
   */
  protected readonly describeAccess = describeAccess;
  protected readonly fullNameOf = fullNameOf;

  readonly person = input.required<Person>();
  readonly editSelf = output<void>();
  readonly edit = output<ResidenceUser>();
}
