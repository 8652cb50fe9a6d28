/*
 * Edits three levels without storing them: inputs bring the present ones, and a gesture leaves as
 * one `LevelChange`. Whether a preset is set follows from `presetLevel() > 0`, so choosing a row
 * emits 0 or the highest level, and the check mark and the preset's slider change only once the
 * parent has bound the new value.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SectionHeaderComponent } from '../../ui/components/section-header.component';
import { TitleCasePipe } from '../../ui/pipes/title-case.pipe';
import { CheckedRowComponent } from './checked-row.component';
import { LevelSettingComponent } from './level-setting.component';

/**
 * `name` tells which level is meant, so that one output serves all three.
 */
export interface LevelChange {
  name: 'presetLevel' | 'minLevel' | 'maxLevel';
  level: number;
}

/**
 * Makes an input transform: `levelOr(100)` turns null and undefined into 100 but leaves 0 as 0.
 * The input's own default covers only an input that isn't bound.
 */
const levelOr = (fallback: number) => (level: number | null | undefined) => level ?? fallback;

/** The level that a dimmer or fan comes on at, and the lowest and highest that it takes. */
@Component({
  selector: 'app-preset-and-range',
  template: `
    @let isPresetSet = presetLevel() > 0;
    <app-section-header [label]="'PRESET_OPTIONS' | translate | titlecase" />
    <app-checked-row
      [label]="(isFan() ? 'RETURN_TO_PREVIOUS_FAN_SPEED' : 'RETURN_TO_PREVIOUS_BRIGHTNESS') | translate"
      [isChecked]="!isPresetSet"
      [disabled]="disabled()"
      (choose)="change('presetLevel', 0)"
    />
    <app-checked-row
      [label]="(isFan() ? 'RETURN_TO_SPECIFIED_FAN_SPEED' : 'RETURN_TO_SPECIFIED_BRIGHTNESS') | translate"
      [isChecked]="isPresetSet"
      [disabled]="disabled()"
      (choose)="change('presetLevel', maxLevel())"
    />
    @if (isPresetSet) {
      <app-level-setting
        [storedLevel]="presetLevel()"
        [label]="isFan() ? '' : 'BRIGHTNESS'"
        [isFanSpeed]="isFan()"
        [disabled]="disabled()"
        [min]="minLevel()"
        [max]="maxLevel()"
        [value]="clampToRange(presetLevel())"
        (valueChange)="change('presetLevel', clampToRange($event))"
        (labelTap)="change('presetLevel', maxLevel())"
      />
    }

    <app-section-header [label]="'RANGE_OPTIONS_TITULAR' | translate" />
    <app-level-setting
      label="MIN_LEVEL_TYPE"
      [isFanSpeed]="isFan()"
      [disabled]="disabled()"
      [value]="minLevel()"
      (valueChange)="change('minLevel', $event)"
    />
    <app-level-setting
      label="MAX_LEVEL_TYPE"
      [isFanSpeed]="isFan()"
      [disabled]="disabled()"
      [value]="maxLevel()"
      (valueChange)="change('maxLevel', $event)"
    />
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CheckedRowComponent, LevelSettingComponent, SectionHeaderComponent, TitleCasePipe, TranslatePipe],
})
export class PresetAndRangeComponent {
  /** 0 stands for the level that the light had before. */
  readonly presetLevel = input(0, { transform: levelOr(0) });
  /**
   * The two range sliders both run from 0 to 100 and don't limit each other, so this can come to
   * lie above `maxLevel`.
   */
  readonly minLevel = input(0, { transform: levelOr(0) });
  readonly maxLevel = input(100, { transform: levelOr(100) });
  /** Offers a fan's speeds in place of sliders. */
  readonly isFan = input(false);
  readonly disabled = input(false);

  readonly levelChange = output<LevelChange>();

  /**
   * The check is needed although the children get `disabled` as well: the level setting hands it
   * to its slider, but not to its fan buttons or the tap on its label.
   */
  protected change(name: LevelChange['name'], level: number): void {
    if (!this.disabled()) this.levelChange.emit({ name, level });
  }

  /** The lower end wins where the ends are crossed. */
  protected clampToRange(level: number): number {
    // In a range of 20 to 80, 90 becomes 80 and 5 becomes 20. With a minimum of 60 over a maximum
    // of 40, 50 first becomes 40 and then 60.
    return Math.max(Math.min(level, this.maxLevel()), this.minLevel());
  }
}
