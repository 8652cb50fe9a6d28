/*
 * Draws one icon set as a grid of buttons and holds the name of the chosen icon. The bound
 * `selectedIcon` passes through a linked signal that refuses names the set lacks; a tap writes to
 * the same signal and is then emitted. Which button looks chosen is worked out from that name and
 * the current entries, so no second record of the choice has to be kept in step. An effect can
 * choose the first icon one frame after the entries change.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  untracked,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { getLoggerForName } from '../../core/util/logging';
import { IconPickerEntry, IconPickerSetManagerService, IconSetType } from '../icons/icon-picker-set-manager.service';

const logger = getLoggerForName('IconPickerGridComponent');
/**
 * `app-green-base` becomes `var(--app-color-green-base)`. An empty name gives null, which leaves
 * the inline style off so that the stylesheet's own colour holds.
 */
const paletteColor = (name: string) => (name ? `var(--app-color-${name.replace(/^app-/, '')})` : null);

/** Icons to choose one from, in rows of `width`. The choice is told by the icon's name. */
@Component({
  selector: 'app-icon-picker-grid',
  template: `
    <div
      [class]="'icon-grid icon-grid-' + iconSet()"
      [style.grid-template-columns]="'repeat(' + columns() + ', minmax(0, 1fr))'"
    >
      @for (entry of entries(); track entry.id) {
        @let isChosen = isSelected(entry);
        @let cellColor = isChosen ? highlightColor() : normalColor();
        <button
          type="button"
          class="icon-button"
          [class.selected]="isChosen"
          [class.dark]="cellColor.includes('darken')"
          [style.background]="color(cellColor)"
          [style.color]="color(isChosen ? iconHighlightColor() : iconNormalColor())"
          [attr.aria-label]="spokenName(entry)"
          [attr.aria-pressed]="isChosen"
          (click)="handleSelect(entry)"
        >
          @if (entry.iconSource) {
            <img alt="" [src]="entry.iconSource" />
          } @else {
            <ion-icon aria-hidden="true" [name]="entry.iconName" />
          }
        </button>
      }
      @for (blank of blankCells(); track $index) {
        <button type="button" class="icon-button blank-button" aria-hidden="true" disabled></button>
      }
    </div>
  `,
  styles: `
    .icon-grid {
      display: grid;
      gap: var(--app-space-3);
      max-width: 650px;
      margin-inline: auto;
    }
    .icon-button {
      display: grid;
      place-items: center;
      min-width: 64px;
      height: 104px;
      padding: 0;
      color: var(--app-ink);
      border: 3px solid transparent;
      border-radius: var(--app-radius-plate);
      cursor: pointer;
      forced-color-adjust: none; /* its pictures need their ground */
    }
    .icon-grid-deviceEnrollment .icon-button {
      height: 84px;
    }
    .selected {
      border-color: var(--app-plate);
    }
    .selected.dark {
      border-color: var(--app-led);
    }
    .dark {
      color: var(--app-text);
    }
    img,
    ion-icon {
      width: 44px;
      height: 44px;
      font-size: 44px;
    }
    /* device icons are white lines */
    .icon-grid-deviceEnrollment .icon-button:not(.dark) img {
      filter: brightness(0.25);
    }
    .blank-button {
      visibility: hidden;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
})
export class IconPickerGridComponent {
  private readonly iconSets = inject(IconPickerSetManagerService);

  /**
   * Also ends the grid's class name: `deviceEnrollment` gives `icon-grid-deviceEnrollment`, on
   * which the lower buttons and the darkened pictures depend.
   */
  readonly iconSet = input<string>(IconSetType.defaults);
  readonly width = input(4);
  readonly selectedIcon = input<string | null | undefined>('');
  /** Chooses the first icon by itself, also after a change of the set. */
  readonly autoInitialize = input(false, { transform: booleanAttribute });
  /**
   * A colour name containing "darken" also gives its button the class `dark`, and with it the
   * light text colour and, when chosen, the other border.
   */
  readonly highlightColor = input('app-green-base');
  readonly normalColor = input('app-ocean-lighten-80');
  readonly iconHighlightColor = input('');
  readonly iconNormalColor = input('');
  readonly selectedIconChange = output<string>();

  protected readonly entries = computed(() => this.iconSets.getIconSetByType(this.iconSet()));
  /**
   * A width below 1 counts as one column; a zero would turn the remainder below into NaN.
   */
  protected readonly columns = computed(() => Math.max(this.width(), 1));
  /**
   * Hidden buttons fill up the last row: 10 icons in 4 columns leave 10 % 4 = 2, so 4 - 2 = 2
   * blanks follow. A full last row or an empty set leaves 0, and `&&` hands on that 0 as the
   * length.
   */
  protected readonly blankCells = computed(() => {
    const inLastRow = this.entries().length % this.columns();
    return Array.from({ length: inLastRow && this.columns() - inLastRow });
  });
  protected readonly color = paletteColor;

  /** A name that the set lacks changes nothing. */
  private readonly selectedName = linkedSignal<string, string>({
    source: () => this.selectedIcon() ?? '',
    computation: (name, previous) => {
      // An empty name passes, so the holder can clear the choice. The lookup reads the entries and
      // is untracked because a change of the set would otherwise run this again and put the bound
      // name back over a tapped one.
      if (!name || untracked(() => this.getIconIdForName(name)) >= 0) return name;
      logger.warn('ignoring invalid assignment: ', name);
      return previous?.value ?? '';
    },
  });

  constructor() {
    effect((onCleanup) => {
      // Read just to make the effect run again when the entries change.
      this.entries();
      if (!untracked(this.autoInitialize)) return;
      const frame = requestAnimationFrame(() => this.selectFirstEntry());
      // If the entries change again before the frame, or the component goes away, the waiting
      // choice is dropped and nothing is emitted for it.
      onCleanup(() => cancelAnimationFrame(frame));
    });
  }

  /** The first icon of that name, or -1. */
  getIconIdForName(name: string): number {
    return this.entries().findIndex(({ iconName }) => iconName === name);
  }

  /**
   * Compares the id with a position in the set, so an entry's id has to equal its index. Of two
   * icons with the same name only the first can show as chosen.
   */
  isSelected(entry: IconPickerEntry): boolean {
    return entry.id === this.getIconIdForName(this.selectedName());
  }

  handleSelect(entry: IconPickerEntry): void {
    if (!this.isSelected(entry)) this.changeSelection(entry);
  }

  /**
   * Emits even when the name is already the chosen one; `handleSelect` is what keeps a second tap
   * on the same icon quiet.
   */
  changeSelection({ iconName }: IconPickerEntry): void {
    logger.debug('changeSelection(): ', iconName);
    this.selectedName.set(iconName);
    this.selectedIconChange.emit(iconName);
  }

  selectFirstEntry(): void {
    this.changeSelection(this.entries()[0]);
  }

  protected spokenName(entry: IconPickerEntry): string {
    return this.iconSets.labelOf(entry);
  }
}
