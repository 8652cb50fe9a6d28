/*
 * Lists the activities that are offered for a button and takes one of them. Tapping a row marks it
 * at once and loads that activity by its id; only when it has arrived can the user go on. Going on
 * stores its id and name in the manager, from which the summary page takes them. Two signals keep
 * the marked row and the loaded activity apart, since one runs ahead of the other.
 */
import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialActivity } from '../../../../cloud/models/residential-activity';
import { ActivityManagerService } from '../../../../scenes/services/activity-manager.service';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { TapFailureService } from '../../../../ui/dialogs/tap-failure.service';
import { AssetPathPipe } from '../../../../ui/pipes/asset-path.pipe';
import { ButtonPage } from '../../../components/button-page';
import { ChoiceRowComponent } from '../../../components/choice-row.component';
import { ButtonHeaderTextPipe } from '../../../pipes/button-header-text.pipe';

/** Chooses the activity that a button runs. */
@Component({
  selector: 'app-new-activity-wizard',
  template: `
    <app-wizard-page
      withoutCancel
      [backRoute]="'/button-type-selection/' + buttonId"
      [heading]="button()?.number | buttonHeaderText | uppercase"
      [task]="'CHOOSE_AN_ACTIVITY' | translate"
      [instruction]="(hasNoChoice ? '4BC_NO_ACTIVITIES' : '4BC_SELECT_THE_ACTIVITY_DESCRIPTION') | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!activity()"
      (confirm)="onNext(activity()!)"
    >
      @if (pageLoad.didFail) {
        <app-load-failure (retry)="ionViewWillEnter()" />
      }
      <ion-radio-group [value]="chosenId()" (ionChange)="setSelectedActivity($event.detail.value)">
        @for (choice of activities.nonButtonActivities; track choice.id) {
          <app-choice-row [value]="choice.id" [name]="choice.name">
            <img alt="" [src]="activities.getActivityCustomIcon(choice) + '.svg' | assetPath: 'activities'" />
          </app-choice-row>
        }
      </ion-radio-group>
    </app-wizard-page>
  `,
  styles: `
    img {
      box-sizing: border-box;
      flex: none;
      width: 48px;
      height: 48px;
      padding: 8px;
      background: var(--app-plate);
      border-radius: 50%;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    ButtonHeaderTextPipe,
    ChoiceRowComponent,
    IonRadioGroup,
    LoadFailureComponent,
    TranslatePipe,
    UpperCasePipe,
    WizardPageComponent,
  ],
})
export class NewActivityWizardPage extends ButtonPage {
  protected readonly activities = inject(ActivityManagerService);
  private readonly taps = inject(TapFailureService);

  /**
   * Changes with the tap, while activity() follows after the load. Between the two, the row is
   * marked but the confirm button is disabled.
   */
  protected readonly chosenId = signal<number | undefined>(undefined);
  /** The choice, as the cloud has it now. */
  protected readonly activity = signal<ResidentialActivity | undefined>(undefined);

  protected get hasNoChoice(): boolean {
    // Waits for the load, because an empty list before that doesn't mean that there are no
    // activities.
    return this.pageLoad.isLoaded && !this.activities.nonButtonActivities.length;
  }

  protected override async load(): Promise<void> {
    // Relies on a residence being chosen already; the assertion only quiets the type check and
    // tests nothing at run time.
    await this.session.loadActivitiesByResidenceId(this.session.residenceId!);
  }

  protected async setSelectedActivity(id: number): Promise<void> {
    this.chosenId.set(id);
    // Takes away the previous activity at once, or confirming during the load would pass on the
    // one that is no longer marked.
    this.activity.set(undefined);
    const load = this.session.loadResidentialActivityById(id).then((activity) => {
      // Answers may come out of order. If 4 is tapped and then 9, the late answer for 4 finds
      // chosenId at 9 and is dropped.
      if (this.chosenId() === id) this.activity.set(activity);
    });
    // The callback unmarks the row only if it is still the chosen one: a failure of 4 after a tap
    // on 9 leaves 9 marked.
    await this.taps.watch(load, () => this.chosenId.update((chosen) => (chosen === id ? undefined : chosen)));
  }

  protected async onNext({ id, name }: ResidentialActivity): Promise<void> {
    // Stored before navigating, as the summary looks for the pending id when it opens. A missing
    // name becomes an empty string.
    this.manager.pendingActivityModelId = id;
    this.manager.pendingActivityModelName = name ?? '';
    await this.navigation.navigateForward(['/activity-configuration-summary', this.buttonId]);
  }
}
