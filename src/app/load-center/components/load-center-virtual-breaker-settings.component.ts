/*
 * Renders four pickers and a name field for one breaker and passes each edit straight on as an
 * event. A value comes in through an input, is shown by its field, and a new choice leaves through
 * the matching output. Nothing here writes to the inputs, so a new value shows up in them only
 * once the parent has bound it back. Hardware types, branch types and positions are computed
 * lists, while the pole counts are fixed when the component is created.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputStackedLabelComponent } from '../../ui/components/input-stacked-label.component';
import { BlurOnEnterKeyDirective } from '../../ui/directives/blur-on-enter-key.directive';
import { injectTranslate } from '../../ui/language/inject-translate';
import { BreakerPositionOption } from '../models/breaker-positions';
import {
  BREAKER_POLE_OPTIONS,
  BreakerBranchType,
  BreakerHardwareType,
  getBreakerHardwareTypeLabel,
  getBreakerHardwareTypeOptions,
} from '../models/breaker-types';
import { branchTypeChoices, positionChoices } from './breaker-choices';
import { Choice, ChoiceFieldComponent, plainChoices } from './choice-field.component';

/** The form of a breaker without electronics. It keeps nothing: its holder writes each change back. */
@Component({
  selector: 'app-load-center-virtual-breaker-settings',
  template: `
    <app-choice-field
      [label]="'BREAKER_TYPE' | translate"
      [placeholder]="'BREAKER_TYPE' | translate"
      [choices]="hardwareTypes()"
      [value]="hardwareType()"
      (valueChange)="hardwareTypeChange.emit($event)"
    />
    <app-choice-field
      [label]="'WHAT_DOES_BREAKER_CONTROL' | translate"
      [placeholder]="'BRANCH_TYPE' | translate"
      [choices]="branchTypes()"
      [value]="branchType()"
      (valueChange)="branchTypeChange.emit($event)"
    />
    <app-choice-field
      [label]="'PANEL_POSITION' | translate"
      [placeholder]="'PANEL_POSITION' | translate"
      [choices]="positions()"
      [value]="position()"
      (valueChange)="positionChange.emit($event)"
    />
    <app-choice-field
      [label]="'POLES' | translate"
      [placeholder]="'POLES' | translate"
      [choices]="poleCounts"
      [value]="poles()"
      (valueChange)="polesChange.emit($event)"
    />
    <app-input-stacked-label
      appBlurOnEnterKey
      autocapitalize="words"
      [label]="'EMPTY_BREAKER_NAME' | translate"
      [placeHolder]="'BREAKER_NAME' | translate"
      [value]="breakerName()"
      (valueChange)="breakerNameChange.emit($event)"
    />
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--app-space-3);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BlurOnEnterKeyDirective, ChoiceFieldComponent, InputStackedLabelComponent, TranslatePipe],
})
export class LoadCenterVirtualBreakerSettingsComponent {
  /**
   * Undefined is not the same as leaving the input out: unbound it starts at AFCI, but a parent
   * that binds undefined gets undefined, as the default does not step in again.
   */
  readonly hardwareType = input<string | undefined>(BreakerHardwareType.AFCI);
  readonly branchType = input<string | undefined>(BreakerBranchType.NONE);
  /**
   * Zero is no position of a panel, as numbering starts at 1; it stands for a breaker that has not
   * been placed.
   */
  readonly position = input(0);
  readonly positionOptions = input<readonly BreakerPositionOption[]>([]);
  readonly poles = input(0);
  readonly breakerName = input('');

  /**
   * Each output carries the bare value of one field. Settings that depend on each other, such as
   * position and poles, are not matched here, so that is up to whoever handles the events.
   */
  readonly hardwareTypeChange = output<string>();
  readonly branchTypeChange = output<string>();
  readonly positionChange = output<number>();
  readonly polesChange = output<number>();
  readonly breakerNameChange = output<string>();

  private readonly translate = injectTranslate();
  protected readonly hardwareTypes = computed((): Choice<string>[] =>
    getBreakerHardwareTypeOptions().map((value) => ({
      value,
      label: getBreakerHardwareTypeLabel(value, this.translate),
    })),
  );
  /**
   * Reading the current branch type inside the computation makes the list follow it: a new value
   * from the parent builds the choices again.
   */
  protected readonly branchTypes = computed(() => branchTypeChoices(this.translate, this.branchType()));
  protected readonly positions = computed(() => positionChoices(this.positionOptions()));
  protected readonly poleCounts = plainChoices(BREAKER_POLE_OPTIONS);
}
