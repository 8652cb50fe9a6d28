/*
 * Sorts the person's own residences by how far another user has access to them, and offers the
 * fitting actions for each. The email input selects the user, the user gives the sections, and the
 * flags of a section decide which buttons the template draws. Both actions work on one residence
 * at a time and emit end when they succeed, so the parent can leave the view.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../ui/pages/page-action';
import { fullNameOf, residencesByAccess } from '../../models/residence-users';
import { ResidenceManagerService } from '../../services/residence-manager.service';
import { UserAccessService } from '../../services/user-access.service';

/** Which of the person's own residences somebody else may use, with the ways to change that. */
@Component({
  selector: 'app-user-access',
  template: `
    @if (user(); as user) {
      <div>
        <h2>{{ fullNameOf(user) }}</h2>
        {{ user.email }}
      </div>
      @for (section of sections(); track section.title) {
        @if (section.residences.length) {
          <section>
            <h3>{{ section.title | translate }}</h3>
            <ion-list class="app-rows">
              @for (residence of section.residences; track residence.id) {
                <ion-item>
                  <ion-label>
                    {{ residence.name }}
                    <p>{{ section.status | translate }}</p>
                  </ion-label>
                  @if (section.canResend) {
                    <ion-button slot="end" fill="clear" (click)="invite(residence.id)">
                      {{ 'RESEND' | translate }}
                    </ion-button>
                  }
                  @if (section.canRevoke) {
                    <ion-button
                      slot="end"
                      fill="clear"
                      [attr.aria-label]="('DELETE' | translate) + ', ' + residence.name"
                      (click)="revoke(residence.id)"
                    >
                      <app-close-icon />
                    </ion-button>
                  } @else {
                    <ion-button
                      slot="end"
                      fill="clear"
                      [attr.aria-label]="('INVITE' | translate) + ', ' + residence.name"
                      (click)="invite(residence.id)"
                    >
                      <ion-icon slot="icon-only" name="add" aria-hidden="true" />
                    </ion-button>
                  }
                </ion-item>
              }
            </ion-list>
          </section>
        }
      }
    }
  `,
  styleUrl: './user-view.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CloseIconComponent, IonButton, IonIcon, IonItem, IonLabel, IonList, TranslatePipe],
})
export class UserAccessComponent {
  private readonly access = inject(UserAccessService);
  private readonly residences = inject(ResidenceManagerService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly action = pageAction();
  /**
   * A template reaches only members of its class, so the imported function is exposed here.
   */
  protected readonly fullNameOf = fullNameOf;

  readonly email = input.required<string>();
  readonly end = output<void>();

  /**
   * Matched by exact email. It is undefined if the list holds no such user, and the template then
   * draws nothing.
   */
  protected readonly user = computed(() => this.residences.residenceUsers.find(({ email }) => email === this.email()));
  /**
   * Needs a user. That holds because the template reads the sections only inside its check for
   * one, and a computed value is not worked out until it is read.
   */
  protected readonly sections = computed(() => {
    const { accepted, pending, uninvited } = residencesByAccess(this.user()!, this.residences.ownedResidences);
    // A flag left out counts as false. Uninvited residences have neither flag, so they get the add
    // button in place of the delete button, while pending ones get both resend and delete. With
    // three residences, one accepted and two uninvited, two sections appear, because the template
    // skips the empty one.
    return [
      { title: 'ACCEPTED', status: 'ACTIVE_USER', residences: accepted, canRevoke: true },
      { title: 'PENDING', status: 'PENDING', residences: pending, canRevoke: true, canResend: true },
      { title: 'NOT_INVITED', status: 'NOT_INVITED', residences: uninvited },
    ];
  });

  /**
   * Serves the first invitation and a resend alike, with a list of one residence.
   */
  protected invite(residenceId: number): Promise<void> {
    // Kept in a constant because the input can change once end has been emitted, and the notice
    // afterwards must name the same address.
    const email = this.email();
    return this.action.run(() => this.access.invite(email, [residenceId]), {
      done: async (isSent) => {
        // Undefined leaves the view open without a notice. Both true and false end it, and the
        // notice gets the difference.
        if (isSent === undefined) return;
        this.end.emit();
        await this.access.tellInvited(email, isSent);
      },
    });
  }

  /**
   * Unlike invite, a false result does not end the view: the alert appears and the person can try
   * again from the same place. Undefined does nothing at all.
   */
  protected revoke(residenceId: number): Promise<void> {
    return this.action.run(() => this.access.revoke(this.email(), residenceId), {
      done: async (isRevoked) => {
        if (isRevoked === undefined) return;
        // The void operator drops the alert's result, so this branch returns nothing, like the
        // others.
        if (!isRevoked) return void (await this.alerts.showGenericErrorAlert());
        this.end.emit();
        await this.residences.showSuccess();
      },
    });
  }
}
