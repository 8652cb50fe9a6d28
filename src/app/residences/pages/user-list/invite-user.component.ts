/*
 * Collects an email address and a set of residences, then sends one invitation request for all of
 * them. The address lives in an object of the invitation service and the chosen ids in a model
 * shared with the parent, so neither belongs to this form alone. The button opens once both are
 * usable, and the result of the request decides whether the form ends and the choice is cleared.
 */
import { ChangeDetectionStrategy, Component, computed, inject, model, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import { emailPattern } from '../../../core/util/text';
import { ProService } from '../../../pro/services/pro.service';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { pageAction } from '../../../ui/pages/page-action';
import { InvitationManagerService } from '../../services/invitation-manager.service';
import { ResidenceManagerService } from '../../services/residence-manager.service';
import { UserAccessService } from '../../services/user-access.service';

/** Invites an address to some of the person's own residences. */
@Component({
  selector: 'app-invite-user',
  template: `
    <p>{{ 'INVITE_USER_EXPLANATION' | translate }}</p>
    @if (pro.isCurrentResidenceAnInstall) {
      <a
        [routerLink]="['/pro-user/users', pro.organizationId, 'invite-installer']"
        [innerHTML]="'INVITE_USER_CONTRACTOR_MODE_REDIRECT_EXPLANATION' | translate"
      ></a>
    }
    <app-input-stacked-label
      name="email"
      inputType="email"
      maxlength="512"
      [label]="'EMAIL' | translate"
      [placeHolder]="'EMAIL' | translate"
      [(value)]="invitee.email"
    />
    <ion-list class="app-rows">
      @for (residence of residences.ownedResidences; track residence.id) {
        <ion-item>
          <ion-checkbox
            labelPlacement="end"
            justify="start"
            [checked]="chosenHomes().has(residence.id)"
            (ionChange)="choose(residence.id, $event.detail.checked)"
          >
            {{ residence.name }}
          </ion-checkbox>
        </ion-item>
      }
    </ion-list>
    <app-common-square-button [disabled]="!canInvite()" (select)="invite()">
      {{ 'INVITE' | translate }}
    </app-common-square-button>
    <ion-button fill="clear" (click)="end.emit()">{{ 'CANCEL' | translate }}</ion-button>
  `,
  styleUrl: './user-view.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    InputStackedLabelComponent,
    IonButton,
    IonCheckbox,
    IonItem,
    IonList,
    RouterLink,
    TranslatePipe,
  ],
})
export class InviteUserComponent {
  private readonly access = inject(UserAccessService);
  private readonly action = pageAction();
  protected readonly pro = inject(ProService);
  protected readonly residences = inject(ResidenceManagerService);
  protected readonly invitee = inject(InvitationManagerService).editingInvitee;

  /** By their ids. */
  readonly chosenHomes = model.required<ReadonlySet<number>>();
  /**
   * Emitted on cancel and also after a request that gave a result, whether the invitation was sent
   * or not.
   */
  readonly end = output<void>();

  /**
   * Needs at least one residence and a matching address. A missing address is tested as empty
   * text, because a regular expression would otherwise test the word "undefined".
   */
  protected readonly canInvite = computed(
    () => !!this.chosenHomes().size && emailPattern().test(this.invitee.email ?? ''),
  );

  /**
   * Builds a new set instead of changing the current one, since a signal reports a change only for
   * a new reference. The id is removed first and then added if chosen: from 3 and 5, choosing 5
   * again gives 3 and 5, and unchoosing 5 gives 3.
   */
  protected choose(residenceId: number, isChosen: boolean): void {
    const others = [...this.chosenHomes()].filter((id) => id !== residenceId);
    this.chosenHomes.set(new Set(isChosen ? [...others, residenceId] : others));
  }

  protected invite(): Promise<void> {
    // Copied before the request so that the closing notice names the address that was invited,
    // even if the field changes meanwhile.
    const { email } = this.invitee;
    return this.action.run(() => this.access.invite(email, [...this.chosenHomes()]), {
      done: async (isSent) => {
        // Undefined means there is no result to report, so the form stays open with its choice.
        // True clears the choice and false keeps it, but both close the form and show a notice.
        if (isSent === undefined) return;
        if (isSent) this.chosenHomes.set(new Set());
        // Comes before the notice is awaited, so the form does not wait for it.
        this.end.emit();
        await this.access.tellInvited(email, isSent);
      },
    });
  }
}
