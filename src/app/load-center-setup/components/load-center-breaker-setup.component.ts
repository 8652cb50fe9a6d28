/*
 * Draws the form in one of three modes and passes each edit on without keeping it. Values come in
 * through inputs, and an edit leaves through the output of the same name plus "Change", so the
 * parent must write it back for the input to follow. The computed members turn the inputs into the
 * mode, the lists of choices and the text of the warning. The fields exist only in the standard
 * mode; the other two show just a heading and a message.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import { branchTypeChoices, positionChoices } from '../../load-center/components/breaker-choices';
import { ChoiceFieldComponent } from '../../load-center/components/choice-field.component';
import { Breaker } from '../../load-center/models/breaker';
import { BreakerPositionOption } from '../../load-center/models/breaker-positions';
import { BreakerSetupFormMode } from '../../load-center/models/breaker-setup';
import { MAX_BREAKER_NAME_LENGTH } from '../../load-center/models/breaker-types';
import { BlurOnEnterKeyDirective } from '../../ui/directives/blur-on-enter-key.directive';
import { injectTranslate } from '../../ui/language/inject-translate';

/** The form for one smart breaker or metering accessory. It holds no value and writes nothing. */
@Component({
  selector: 'app-load-center-breaker-setup',
  template: `
    @if (mode() === 'BREAKER_NOT_FOUND') {
      <h2>{{ 'BREAKER_NOT_FOUND' | translate }}</h2>
      <p>{{ 'BREAKER_NOT_FOUND_MESSAGE' | translate }}</p>
    } @else if (mode() === 'BREAKER_UPDATING') {
      <h2>{{ 'BREAKER_UPDATING' | translate }}</h2>
      <p>{{ 'BREAKER_UPDATE_ACTIVE_MESSAGE' | translate }}</p>
    } @else {
      <p>{{ 'BREAKER_SETUP_INSTRUCTIONS' | translate }}</p>
      <div class="fields">
        <app-choice-field
          [label]="'PANEL_POSITION' | translate"
          [placeholder]="'SELECT_BREAKER_POSITION' | translate"
          [choices]="positions()"
          [value]="breakerPosition() || undefined"
          (valueChange)="breakerPositionChange.emit($event)"
        />
        @if (selectedPositionIsAlreadyTaken()) {
          <div class="notice" role="status">
            <ion-icon name="warning" aria-hidden="true" />
            {{ 'BREAKER_POSITION_IS_ALREADY_OCCUPIED' | translate: takenPosition() }}
          </div>
        }
        @if (breakerIsMeteringAccessory()) {
          @let hasNeighbours = adjacentMeteringAccessories().length > 0;
          <div class="fields pairing">
            <div class="note">
              <ion-icon name="information-circle-outline" aria-hidden="true" />
              {{ 'LOAD_CENTER_PAIRED_METERING_ACCESSORY_MUST_BE_ADJACENT' | translate }}
            </div>
            <ion-checkbox
              justify="space-between"
              [disabled]="!hasNeighbours"
              [checked]="applyMeteringAccessoryPairing()"
              (ionChange)="applyMeteringAccessoryPairingChange.emit($event.detail.checked)"
            >
              {{ 'LOAD_CENTER_APPLY_PAIRED_METERING_ACCESSORY' | translate }}
            </ion-checkbox>
            <app-choice-field
              [label]="'LOAD_CENTER_SELECT_PAIRED_METERING_ACCESSORY' | translate"
              [disabled]="!hasNeighbours || !applyMeteringAccessoryPairing()"
              [choices]="neighbours()"
              [value]="pairedMeteringAccessoryId()"
              (valueChange)="pairedMeteringAccessoryIdChange.emit($event)"
            />
          </div>
        }
        <app-choice-field
          [label]="'WHAT_IS_ON_THIS_CIRCUIT' | translate"
          [choices]="branchTypes()"
          [value]="breakerBranchType()"
          (valueChange)="breakerBranchTypeChange.emit($event)"
        />
        <ion-input
          appBlurOnEnterKey
          labelPlacement="stacked"
          [maxlength]="maxNameLength"
          [label]="'CIRCUIT_NAME' | translate"
          [value]="breakerName()"
          (ionInput)="breakerNameChange.emit($event.detail.value ?? '')"
        />
      </div>
    }
  `,
  styleUrl: '../../enrollment/components/wizard-text.scss',
  styles: `
    .fields {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--app-space-4);
    }
    .pairing {
      padding-block: var(--app-space-4);
      border-block: 1px solid var(--app-line);
    }
    .note,
    .notice {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      font: var(--app-type-note);
      overflow-wrap: anywhere;
    }
    .notice {
      padding: var(--app-space-3);
      color: var(--app-ink);
      background: var(--app-color-yellow-lighten-80);
      border: 1px solid var(--app-color-yellow-darken-20);
      border-radius: var(--app-radius-control);
    }
    ion-icon {
      flex: none;
      font-size: 24px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BlurOnEnterKeyDirective, ChoiceFieldComponent, IonCheckbox, IonIcon, IonInput, TranslatePipe],
})
export class LoadCenterBreakerSetupComponent {
  /**
   * Each two-way value needs an input and an output named with the suffix "Change"; renaming one
   * without the other breaks the parent's [(...)] binding.
   */
  readonly breakerName = input('');
  /**
   * Zero means that no position is chosen: the template turns 0 into undefined, so the field can
   * show its placeholder, while 3 stays 3.
   */
  readonly breakerPosition = input(0);
  readonly breakerBranchType = input('');
  /**
   * The checkbox is disabled when there are no neighbours, but its value is not reset here; it can
   * stay ticked and disabled.
   */
  readonly applyMeteringAccessoryPairing = input(false);
  /**
   * Unticking the pairing emits only the flag. This id keeps its value, so whoever saves must look
   * at both.
   */
  readonly pairedMeteringAccessoryId = input('');
  /**
   * Takes precedence over isBreakerUpdateActive when both are set.
   */
  readonly isMissingBreakerModel = input(false);
  readonly isBreakerUpdateActive = input(false);
  /**
   * Only shows the warning; the position field stays usable and the choice is still emitted.
   */
  readonly selectedPositionIsAlreadyTaken = input(false);
  readonly breakerIsMeteringAccessory = input(false);
  readonly overlappedBreakerName = input('');
  readonly breakerPositionOptions = input<readonly BreakerPositionOption[]>([]);
  /**
   * The length of this list also decides whether the pairing controls are enabled.
   */
  readonly adjacentMeteringAccessories = input<readonly Pick<Breaker, 'id' | 'name'>[]>([]);

  /**
   * Emits on every input event, not on leaving the field. A null or undefined value from the input
   * goes out as an empty string.
   */
  readonly breakerNameChange = output<string>();
  readonly breakerPositionChange = output<number>();
  readonly breakerBranchTypeChange = output<string>();
  readonly applyMeteringAccessoryPairingChange = output<boolean>();
  readonly pairedMeteringAccessoryIdChange = output<string>();

  /**
   * The missing model is tested first, so missing and updating together give BREAKER_NOT_FOUND.
   * The template-literal return type turns the enum into its string values, which lets the
   * template compare with plain strings without having the enum as a member.
   */
  protected readonly mode = computed((): `${BreakerSetupFormMode}` => {
    if (this.isMissingBreakerModel()) return BreakerSetupFormMode.BREAKER_NOT_FOUND;
    return this.isBreakerUpdateActive() ? BreakerSetupFormMode.BREAKER_UPDATING : BreakerSetupFormMode.STANDARD;
  });
  protected readonly maxNameLength = MAX_BREAKER_NAME_LENGTH;
  private readonly translate = injectTranslate();
  protected readonly branchTypes = computed(() => branchTypeChoices(this.translate));
  /**
   * Recomputed when the input receives a new array. A list changed in place keeps its reference,
   * so the old choices would stay.
   */
  protected readonly positions = computed(() => positionChoices(this.breakerPositionOptions()));
  /**
   * A neighbour without a name is listed by its id: id "a1" with name "" becomes value "a1" with
   * label "a1".
   */
  protected readonly neighbours = computed(() =>
    this.adjacentMeteringAccessories().map(({ id, name }) => ({ value: id, label: name || id })),
  );
  /**
   * The keys are the parameters that the warning's translated text refers to, so renaming one
   * means changing the texts too. With position 4, name "Oven" and no overlapped name, the
   * occupying breaker is given as the translation of UNKNOWN_BREAKER.
   */
  protected readonly takenPosition = computed(() => ({
    position: this.breakerPosition(),
    replacementBreakerName: this.breakerName(),
    occupyingBreakerName: this.overlappedBreakerName() || this.translate('UNKNOWN_BREAKER'),
  }));
}
