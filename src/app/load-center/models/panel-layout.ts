import { Breaker, BreakerSlotType, getBreakerSlotType } from './breaker';
import { getCoveredPanelPositions, PANEL_COLUMNS, PanelOrientation, PanelSize } from './panel';

/** One position of a panel. */
export class BreakerPanelSlot {
  /** The slot whose breaker reaches over this one. */
  parent?: BreakerPanelSlot;
  private children: BreakerPanelSlot[] = [];

  constructor(
    readonly position: number,
    private readonly occupants: readonly Breaker[],
  ) {}

  get primaryBreaker(): Breaker | undefined {
    return this.occupants[0];
  }

  get primaryBreakerType(): BreakerSlotType {
    return getBreakerSlotType(this.primaryBreaker);
  }

  get displayName(): string {
    return this.primaryBreaker?.name || this.primaryBreaker?.id || `Slot ${this.position}`;
  }

  /** The positions that the slot's breaker takes below it; they may lie past the panel's end. */
  get coveredPositions(): number[] {
    return this.children.map(({ position }) => position);
  }

  get secondaryPosition(): number {
    return this.children[0]?.position ?? -1;
  }

  /** More than one breaker wants this position, or one of those that it covers. */
  get hasOverlap(): boolean {
    return this.occupants.length > (this.parent ? 0 : 1) || this.children.some((child) => child.hasOverlap);
  }

  /** Takes the slot over, also from another that covered it. */
  cover(slot: BreakerPanelSlot): void {
    if (slot.parent) slot.parent.children = slot.parent.children.filter((child) => child !== slot);
    slot.parent = this;
    this.children.push(slot);
  }
}

/** Where a slot is drawn; rows and columns count from 1 at the top left. */
export interface PlacedSlot {
  slot: BreakerPanelSlot;
  row: number;
  column: number;
  rowSpan: number;
}

/** The slots to draw, in reading order. Covered slots and breakers without a position in the panel are left out. */
export function layOutPanel(
  size: PanelSize,
  orientation: PanelOrientation,
  breakers: readonly Breaker[],
): PlacedSlot[] {
  const slots = Array.from({ length: size }, (_, index) => {
    const occupants = breakers.filter(({ position }) => position === index + 1);
    return new BreakerPanelSlot(index + 1, occupants);
  });
  for (const slot of slots) {
    const [, ...below] = getCoveredPanelPositions(slot.position, slot.primaryBreaker?.poles);
    for (const position of below) slot.cover(slots[position - 1] ?? new BreakerPanelSlot(position, []));
  }

  const isVertical = orientation === PanelOrientation.NORMAL || orientation === PanelOrientation.REVERSE;
  const startsAtBottom = orientation === PanelOrientation.REVERSE || orientation === PanelOrientation.WEST_FACING;
  const place = (slot: BreakerPanelSlot): PlacedSlot => {
    // Only on an upright or upside-down panel does a cell grow over the slots that it covers.
    const covered = isVertical ? slot.coveredPositions.filter((position) => position <= size) : [];
    const topmost = Math.min(...[slot.position, ...covered].map((at) => (startsAtBottom ? size - at : at - 1)));
    return {
      slot,
      row: Math.floor(topmost / PANEL_COLUMNS) + 1,
      column: (topmost % PANEL_COLUMNS) + 1,
      rowSpan: 1 + covered.length,
    };
  };
  return slots
    .filter(({ parent }) => !parent)
    .map(place)
    .sort((a, b) => a.row - b.row || a.column - b.column);
}
