/*
 * Takes the address of a new residence and then creates it. The inputs are bound to accessors that
 * read and write the draft in the residence service, so the page holds no copy and text entered
 * earlier is there again on return. Completing tidies the unit, has the service create the
 * residence from the draft and moves to the last step if that worked.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonSquareButtonComponent } from '../../../../ui/components/common-square-button.component';
import { InputStackedLabelComponent } from '../../../../ui/components/input-stacked-label.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { AddressSuggestionsDirective } from '../../../components/address-suggestions.directive';
import { IllustratedTaskComponent } from '../../../components/illustrated-task.component';
import { SetupWizardHeaderComponent } from '../../../components/setup-wizard-header.component';
import type { Address } from '../../../models/places';
import { fullAddressOf } from '../../../models/residence-location';
import { ResidenceManagerService } from '../../../services/residence-manager.service';
import { ResidenceSetupWizardUtilityService } from '../../../services/residence-setup-wizard-utility.service';

/** Third step of a new residence: its address. What is typed counts as the town; a picked place fills all fields. */
@Component({
  selector: 'app-enter-address',
  template: `
    <app-setup-wizard-header
      canGoBack
      (back)="navigation.navigateBack('/residence-setup-wizard/residence-location-services')"
    />
    <ion-content>
      <app-illustrated-task [heading]="'ENTER_YOUR_ADDRESS' | translate">
        <app-input-stacked-label
          appAddressSuggestions
          isRequired
          maxlength="512"
          autocomplete="off"
          [label]="'FULL_ADDRESS' | translate"
          [placeHolder]="'FULL_ADDRESS' | translate"
          [(value)]="fullAddress"
          (addressPick)="useAddress($event)"
        />
        <app-input-stacked-label
          [label]="('UNIT_SUITE_APARTMENT' | translate) + ' (' + ('OPTIONAL' | translate) + ')'"
          [placeHolder]="'UNIT_SUITE_APARTMENT' | translate"
          [(value)]="unit"
        />
        <app-common-square-button [disabled]="!canComplete()" (select)="complete()">
          {{ 'SAVE_AND_COMPLETE' | translate }}
        </app-common-square-button>
      </app-illustrated-task>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddressSuggestionsDirective,
    CommonSquareButtonComponent,
    IllustratedTaskComponent,
    InputStackedLabelComponent,
    IonContent,
    SetupWizardHeaderComponent,
    TranslatePipe,
  ],
})
export class EnterAddressPage {
  private readonly wizard = inject(ResidenceSetupWizardUtilityService);
  private readonly residences = inject(ResidenceManagerService);
  protected readonly navigation = inject(NavController);
  private readonly action = pageAction();

  /**
   * Text made up of spaces doesn't count as an address. The second condition is there to keep a
   * second creation from starting while one is under way.
   */
  protected readonly canComplete = computed(() => !!this.fullAddress.trim() && !this.residences.isCreatingResidence);

  /**
   * Put together from the parts of the draft, so a picked place shows up as one line without being
   * stored as one.
   */
  get fullAddress(): string {
    return fullAddressOf(this.residences.editingResidence);
  }

  set fullAddress(typed: string) {
    // Typing 'Elm Street 5, Boston' stores that whole line as locality. The other parts are named
    // with undefined on purpose: Object.assign copies undefined but skips absent keys, so parts of
    // a place picked before would otherwise mix with the typed text.
    this.useAddress({ street: undefined, locality: typed, region: undefined, postcode: undefined, country: undefined });
  }

  get unit(): string {
    return this.residences.editingResidence.subpremise ?? '';
  }

  set unit(typed: string) {
    // Kept as typed. Trimming here would swallow the space in 'Suite 4' the moment it is typed, so
    // that waits until completion.
    this.residences.editingResidence.subpremise = typed;
  }

  ionViewWillEnter(): void {
    // The name comes from the first step. This route can also be opened without it, for instance
    // after a reload has emptied the draft.
    this.wizard.returnToStartWithoutName(this.residences.editingResidence);
  }

  protected useAddress(address: Address): void {
    // Changes the draft in place, so fields that the address doesn't contain keep their values,
    // and other holders of the same object see the new ones.
    Object.assign(this.residences.editingResidence, address);
  }

  protected complete(): Promise<void> {
    // ' 4B ' becomes '4B', and a blank unit becomes undefined, so that no empty text is sent as a
    // unit.
    this.residences.editingResidence.subpremise = this.unit.trim() || undefined;
    return this.action.run(() => this.residences.createEditingResidence(), {
      // If nothing was created, the person stays here with the draft as it was.
      done: (isCreated) => isCreated && this.navigation.navigateForward('/residence-setup-wizard/all-done'),
    });
  }
}
