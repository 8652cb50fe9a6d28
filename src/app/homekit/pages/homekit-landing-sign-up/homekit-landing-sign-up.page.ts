/*
 * Shows an invitation to sign up in place of the activities or the schedules. One component serves
 * both tabs: the tab type that it is given selects the picture and the texts from a table, and the
 * button leads to the registration. It loads nothing itself and takes its behaviour as a landing
 * tab from the base class.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { HarlundLogoComponent } from '../../../ui/brand/harlund-logo.component';
import { EmptyListCardComponent } from '../../../ui/components/empty-list-card.component';
import { EmptyListCardContentComponent } from '../../../ui/components/empty-list-card-content.component';
import { HomekitLandingTabBase } from '../../components/homekit-landing-tab-base';
import { HomekitLandingTabType } from '../../services/homekit-landing-tabs.service';

/**
 * The keys of this table also define which tab types the page accepts, as the input below takes
 * its type from them. A further tab therefore needs an entry here first, and the compiler then
 * allows its type. The texts are translation keys, which the template resolves, so they follow the
 * language of the app.
 */
const invitations = {
  [HomekitLandingTabType.activities]: {
    illustration: 'activity-empty-state/illustration-activities.svg',
    titleKey: 'EMPTY_STATE.ADD_ACTIVITIES.HEADER',
    messageKey: 'EMPTY_STATE.ADD_ACTIVITIES.MESSAGE',
  },
  [HomekitLandingTabType.schedules]: {
    illustration: 'schedule-empty-state/schedule-empty-state.svg',
    titleKey: 'EMPTY_STATE.ADD_SCHEDULE.HEADER',
    messageKey: 'EMPTY_STATE.ADD_SCHEDULE.MESSAGE',
  },
};

/** The tabs of activities and schedules: both need an account, so they invite to make one. */
@Component({
  selector: 'app-homekit-landing-sign-up',
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title><app-harlund-logo /></ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <app-empty-list-card>
        <app-empty-list-card-content
          [illustrationSource]="invitation().illustration"
          [titleText]="invitation().titleKey | translate"
          [subTitleText]="(invitation().messageKey | translate) + ' ' + ('EMPTY_STATE.SOMETIMES_APPENDED' | translate)"
          [buttonText]="'SIGN_UP' | translate"
          (addItem)="navigation.navigateForward('/registration/sign-up')"
        />
      </app-empty-list-card>
    </ion-content>
  `,
  styles: `
    app-empty-list-card {
      max-width: 32rem;
      margin-inline: auto;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EmptyListCardComponent,
    EmptyListCardContentComponent,
    HarlundLogoComponent,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class HomekitLandingSignUpPage extends HomekitLandingTabBase {
  protected readonly navigation = inject(NavController);

  /**
   * Required, so it has to be bound before it is read: Angular throws when a required input is
   * read without a value.
   */
  readonly tabType = input.required<keyof typeof invitations>();

  /**
   * Follows the input. With the type for schedules, for example, it gives the schedule picture and
   * the keys under EMPTY_STATE.ADD_SCHEDULE.
   */
  protected readonly invitation = computed(() => invitations[this.tabType()]);
}
