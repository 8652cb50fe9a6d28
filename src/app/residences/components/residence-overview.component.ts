/*
 * Renders three equal buttons from one computed list, in which each entry joins an icon, a count
 * and a label with the output that its click emits. The counts come in as inputs and the clicks go
 * out as outputs, so the parent does both the counting and the navigation.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';

/** How many devices are on, off and out of date, each a way to their list. */
@Component({
  selector: 'app-residence-overview',
  template: `
    @for (group of groups(); track group.label) {
      <button type="button" (click)="group.clicked.emit()">
        <span class="count"><img alt="" [src]="group.icon | assetPath: 'icon'" />{{ group.count ?? '–' }}</span>
        <span class="label">{{ group.label | translate }}</span>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
    }
    button {
      flex: 1 1 0;
      min-width: min-content;
      min-height: 68px;
      padding: 0 var(--app-space-1);
      color: inherit;
      background: none;
      border: 0;
      cursor: pointer;
    }
    button + button {
      border-inline-start: 1px solid var(--app-line);
    }
    .count {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--app-space-3);
      font: var(--app-type-readout);
    }
    img {
      width: 26px;
      height: 26px;
    }
    .label {
      font: var(--app-type-note);
      font-size: min(0.8125rem, 6vw); /* a word must fit a third of the screen */
      color: var(--app-text-soft);
      overflow-wrap: normal;
    }
    .label:lang(es) {
      font-size: min(0.8125rem, 4.8vw);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, TranslatePipe],
})
export class ResidenceOverviewComponent {
  /**
   * Starts at 0, so this count and the next one show "0" and never the dash, even before the
   * parent has set them.
   */
  readonly iotSwitchesPowerStateOn = input(0);
  readonly iotSwitchesPowerStateOff = input(0);
  /** Nothing until it is known. */
  readonly iotSwitchesFirmwareUpdateAvailable = input<number>();

  /**
   * Each output is also held by its entry in `groups`, through which the template emits it.
   */
  readonly iotSwitchesPowerStateOnClicked = output<void>();
  readonly iotSwitchesPowerStateOffClicked = output<void>();
  readonly iotSwitchesFirmwareUpdateAvailableClicked = output<void>();

  /**
   * Rebuilt with new objects whenever a count changes. The template tracks entries by `label`,
   * which keeps the buttons in place across a rebuild, so the labels have to stay distinct. Only a
   * missing count turns into a dash: with 3 on, 0 off and updates not yet known, the buttons read
   * "3", "0" and "–".
   */
  protected readonly groups = computed(() => [
    {
      icon: 'residence-overview-bulb-on.svg',
      count: this.iotSwitchesPowerStateOn(),
      label: 'DEVICES_ON',
      clicked: this.iotSwitchesPowerStateOnClicked,
    },
    {
      icon: 'residence-overview-basic-bulb.svg',
      count: this.iotSwitchesPowerStateOff(),
      label: 'DEVICES_OFF',
      clicked: this.iotSwitchesPowerStateOffClicked,
    },
    {
      icon: 'residence-overview-updates.svg',
      count: this.iotSwitchesFirmwareUpdateAvailable(),
      label: 'UPDATES',
      clicked: this.iotSwitchesFirmwareUpdateAvailableClicked,
    },
  ]);
}
