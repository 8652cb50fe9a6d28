/*
 * Lets the person pick, for each position in conflict, the breaker that keeps it, or none, and
 * then saves all the choices together. The groups live in a signal: choosing replaces a group
 * there, and nothing is written before saving. A successful save ends the wizard; a failed one
 * rebuilds the groups and shows an error. Beside each breaker a button makes it blink, so that the
 * person can tell which one it is.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { TranslatePipe } from '@ngx-translate/core';
import { regardless } from '../../../../core/util/async';
import { LoadCenterManagerService } from '../../../../load-center/services/load-center-manager.service';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { BREAKER_RESOLUTION_ID_UNSET } from '../../../models/conflict-groups';
import {
  BreakerPositionConflictWizardUtilityService,
  ConflictGroup,
} from '../../../services/breaker-position-conflict-wizard-utility.service';

/** For each shared position, the choice of the breaker that keeps it. */
@Component({
  selector: 'app-load-center-position-conflict-resolver',
  template: `
    <app-wizard-page
      backRoute="/load-center/position-conflict-wizard/preflight"
      withoutCancel
      [heading]="'POSITIONING_CONFLICTS' | translate"
      [instruction]="'SELECT_BREAKER_POSITION_CONFLICT_RESOLUTIONS' | translate"
      [confirmText]="'SAVE_AND_FINISH' | translate"
      (confirm)="onSave()"
    >
      <ion-buttons slot="end">
        <app-enrollment-close-button (click)="wizard.ejectActiveFlowWithConfirmation()" />
      </ion-buttons>
      @for (group of groups(); track group.position) {
        @let title = ('POSITION' | translate) + ' ' + group.position;
        <h2>{{ title }}</h2>
        <ion-radio-group
          class="app-rows"
          [attr.aria-label]="title"
          [value]="group.resolutionId"
          (ionChange)="choose(group, $event.detail.value)"
        >
          @for (breaker of group.breakers; track breaker.id) {
            @let name = breaker.name || breaker.id;
            @let isBlinking = manager.isBreakerIdentifying(breaker.id);
            <ion-item>
              <ion-button
                slot="start"
                fill="clear"
                [aria-label]="((isBlinking ? 'IDENTIFYING' : 'IDENTIFY') | translate) + ', ' + name"
                (click)="$event.stopPropagation(); toggleIdentify(group, breaker.id)"
              >
                @if (isBlinking) {
                  <span class="identifying-icon"></span>
                } @else {
                  <ion-icon slot="icon-only" name="search" aria-hidden="true" />
                }
              </ion-button>
              <ion-radio mode="md" [value]="breaker.id">{{ name }}</ion-radio>
            </ion-item>
          }
          <ion-item>
            <ion-radio mode="md" [value]="unset">{{ 'CLEAR_POSITION' | translate }}</ion-radio>
          </ion-item>
        </ion-radio-group>
      }
    </app-wizard-page>
  `,
  styles: `
    h2 {
      margin: var(--app-space-5) 0 0;
      font: var(--app-type-title);
    }
    ion-radio-group {
      display: block;
    }
    ion-radio {
      --color: var(--app-text);
      --color-checked: var(--app-led);
    }
    ion-button {
      width: var(--app-touch);
      height: var(--app-touch);
      margin: 0 var(--app-space-2) 0 0;
      --padding-start: 0;
      --padding-end: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EnrollmentCloseButtonComponent,
    IonButton,
    IonButtons,
    IonIcon,
    IonItem,
    IonRadio,
    IonRadioGroup,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterPositionConflictResolverPage {
  /**
   * Runs the blinking and the saving, and takes what is to follow on success or failure.
   */
  private readonly action = pageAction();
  protected readonly wizard = inject(BreakerPositionConflictWizardUtilityService);
  protected readonly manager = inject(LoadCenterManagerService);

  /**
   * The template can reach only members of the class, so the constant is exposed here as the value
   * of the radio button that clears the position.
   */
  protected readonly unset = BREAKER_RESOLUTION_ID_UNSET;
  protected readonly groups = signal<ConflictGroup[]>([]);

  /**
   * The page may be shown again with choices already made, so this rebuilds the groups without
   * dropping them.
   */
  ionViewWillEnter(): void {
    this.findGroups();
  }

  protected choose(group: ConflictGroup, resolutionId: string): void {
    // Replaces the group by a copy, because a signal tells its readers only about a new value. The
    // match is by identity: a group object that was exchanged in the meantime matches nothing and
    // its choice is dropped.
    this.groups.update((groups) => groups.map((each) => (each === group ? { ...group, resolutionId } : each)));
  }

  /** A light that can't be switched is no reason to stop the person. */
  protected toggleIdentify(group: ConflictGroup, breakerId: string): Promise<void> {
    // The whole group goes along, since the service has to turn off the other breakers in it.
    return this.action.runCovered(() => regardless(this.wizard.toggleBreakerIdentify(group, breakerId)));
  }

  protected onSave(): Promise<void> {
    // Reads the signal when it runs, so the latest choices are sent.
    const publish = () => this.wizard.publishAllConflictResolutions(this.groups());
    return this.action.runCovered(publish, {
      done: () => this.wizard.ejectActiveFlow(),
      failed: () => {
        // Some groups may have been published before the failure. Rebuilding first means that the
        // page behind the dialog lists what is still in conflict.
        this.findGroups();
        return this.wizard.showConflictResolutionErrorDialog();
      },
    });
  }

  /** What was chosen stays where it is still offered. */
  private findGroups(): void {
    // Must be read before the groups are replaced below. On the first entry there are none, so the
    // map is empty and the new groups stay as they come.
    const chosenIds = new Map(this.groups().map(({ position, resolutionId }) => [position, resolutionId]));
    const groups = this.wizard.createConflictGroupsForTargetPanel().map((group) => {
      // With "a" chosen for position 5, the new group of 5 gets "a" again if that breaker is still
      // in it. If it has left, or if clearing was chosen, nothing is found and the group keeps the
      // choice it starts with.
      const chosen = group.breakers.find(({ id }) => id === chosenIds.get(group.position));
      return chosen ? { ...group, resolutionId: chosen.id } : group;
    });
    this.groups.set(groups);
  }
}
