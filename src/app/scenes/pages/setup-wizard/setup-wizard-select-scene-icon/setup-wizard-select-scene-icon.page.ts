/*
 * Begins a new scene for the room in the address by letting the user pick its icon. The devices
 * must already have been chosen for this very room, or entering the page ends the wizard at the
 * room's details. The icon goes into the shared `ActivityManagerService`, while the room's id
 * travels on in the route.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { idFromAddress } from '../../../../core/util/values';
import { WizardEndService } from '../../../../ui/back/wizard-end.service';
import { IconChoicePageComponent } from '../../../components/icon-choice-page.component';
import { ActivityManagerService } from '../../../services/activity-manager.service';

/** First step to a new scene of a room: its picture. */
@Component({
  selector: 'app-setup-wizard-select-scene-icon',
  template: `
    <app-icon-choice-page
      [backRoute]="roomRoute()"
      [heading]="'ASSIGN_AN_ICON.TITLE' | translate"
      [instruction]="'ASSIGN_AN_ICON.SCENE_DESCRIPTION' | translate"
      (choose)="next($event)"
      (cancel)="leave()"
    />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconChoicePageComponent, TranslatePipe],
})
export class SetupWizardSelectSceneIconPage {
  private readonly activities = inject(ActivityManagerService);
  private readonly navigation = inject(NavController);
  private readonly wizardEnd = inject(WizardEndService);

  /** of the room */
  readonly id = input(0, { transform: idFromAddress });

  ionViewWillEnter(): void {
    // With devices chosen for room 4 and an address for room 5 this leaves too, as the check
    // compares the room as well as the number of devices.
    if (!this.activities.hasDevicesFor(this.id())) void this.leave();
  }

  protected next(icon: string): void {
    this.activities.pendingResidentialActivityIcon = icon;
    // The naming step needs the id for its own check on entry and for saving.
    this.navigation.navigateForward(['/scenes/setup-wizard/enter-scene-name', this.id()]);
  }

  protected leave(): Promise<boolean> {
    return this.wizardEnd.endAt(this.roomRoute());
  }

  protected roomRoute(): string {
    return `/room-details/${this.id()}`;
  }
}
