/*
 * Gives a breaker record a flat set of properties, so that callers need neither null checks nor
 * the separate rule functions. One table says how each property is read, a second which of them
 * may be written and to which member. The types are derived from both tables, and a loop at module
 * load turns the entries into accessors on the class's prototype. Nothing is cached here: each
 * read passes the current record to its reader.
 */
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { ModelViewContext } from '../../core/util/model-view-context';
import {
  getBreakerSlotType,
  getBreakerSlotTypeContext,
  isDumbBreaker,
  isHsbmaPhysicalAsset,
  isHsbmaVirtualComposite,
  isHsbmaVirtualCompositePartial,
  isSmartBreaker,
  isTypeOfHsbma,
} from './breaker';
import { hasAbnormalState, hasTrippedState } from './breaker-status';
import {
  canUpdateBreaker,
  currentStateIsValidForUpdate,
  hasAvailableUpdate,
  hasSilabsUpdate,
  isBreakerUpdating,
  isUpdateErrorStatus,
} from './breaker-update';

type Row = ResidentialBreaker | undefined;

/** How each property is read from the record. */
const readers = {
  id: (row: Row) => row?.id,
  serialNumber: (row: Row) => row?.serialNumber,
  hsbmaId: (row: Row) => row?.hsbmaId,
  hsbmaId2: (row: Row) => row?.hsbmaId2,
  model: (row: Row) => row?.model,
  operationalState: (row: Row) => row?.operationalState,
  // A missing version reads as the lowest one, so text is always there to compare.
  firmwareVersionBLE: (row: Row) => row?.firmwareVersionBLE ?? '0.0.0',
  firmwareVersionSiLabs: (row: Row) => row?.firmwareVersionSiLabs ?? '0.0.0',
  // Zero means that the count is unknown; getCoveredPanelPositions treats it like one pole.
  poles: (row: Row) => row?.poles ?? 0,
  current: (row: Row) => row?.rmsCurrent ?? 0,
  current2: (row: Row) => row?.rmsCurrent2 ?? 0,
  rating: (row: Row) => row?.currentRating ?? 0,
  blinkLED: (row: Row) => row?.blinkLED ?? false,
  // Second name for blinkLED, but without an entry in the writers, so it can't be assigned.
  identifying: (row: Row) => row?.blinkLED ?? false,
  hwVersion: (row: Row) => row?.hwVersion ?? '',
  hardwareType: (row: Row) => row?.hwVersion ?? '',
  branchType: (row: Row) => row?.branchType ?? '',
  // Positions count from 1, so 0 stands for a breaker without a place in the panel.
  position: (row: Row) => row?.position ?? 0,
  name: (row: Row) => row?.name ?? '',
  currentState: (row: Row) => row?.currentState ?? '',
  updateStatus: (row: Row) => row?.updateStatus ?? '',
  updateVersion: (row: Row) => row?.updateVersion ?? '',
  updateAvailability: (row: Row) => row?.updateAvailability ?? '',

  hasId: (row: Row) => !!row?.id,
  hasModel: (row: Row) => !!row?.model,
  isDipole: (row: Row) => row?.poles === 2,
  isDumb: isDumbBreaker,
  isSmart: isSmartBreaker,
  genericSlotType: getBreakerSlotType,
  genericSlotTypeContext: getBreakerSlotTypeContext,
  isTypeOfHsbma,
  isHsbmaPhysicalAsset,
  isHsbmaVirtualComposite,
  isHsbmaVirtualCompositePartial,
  hasTrippedState,
  hasAbnormalState,

  hasAvailableUpdate,
  hasActiveUpdate: isBreakerUpdating,
  hasUpdateStatus: (row: Row) => !!row?.updateStatus,
  hasUpdateError: (row: Row) => isUpdateErrorStatus(row?.updateStatus),
  hasSilabsUpdate,
  currentStateIsValidForUpdate,
  canUpdate: canUpdateBreaker,
  canUpdateSilabs: (row: Row) => canUpdateBreaker(row) && hasSilabsUpdate(row),
};

/** The properties that can be written, and the member that each writes. */
const writers = {
  model: 'model',
  poles: 'poles',
  hwVersion: 'hwVersion',
  hardwareType: 'hwVersion',
  branchType: 'branchType',
  position: 'position',
  name: 'name',
};

type Values = { [Name in keyof typeof readers]: ReturnType<(typeof readers)[Name]> };
/**
 * Only names in the writers stay assignable; the compiler rejects an assignment to the others.
 */
type Properties = Pick<Values, keyof typeof writers> & Readonly<Omit<Values, keyof typeof writers>>;

/** One breaker with all its rules as properties. It reads the record anew at every question. */
export class ResidentialBreakerContext extends (ModelViewContext as new (
  getBreaker: () => Row | null,
) => ModelViewContext<ResidentialBreaker> & Properties) {}

// The class body is empty, so these accessors are what makes the declared properties exist. A new
// entry in the readers gets its type and its getter without further code.
for (const [name, read] of Object.entries(readers)) {
  const member = (writers as Partial<Record<string, string>>)[name];
  Object.defineProperty(ResidentialBreakerContext.prototype, name, {
    get(this: ResidentialBreakerContext) {
      // The source may be null, but the readers take undefined for a missing record.
      return read(this.source ?? undefined);
    },
    set: member
      ? function (this: ResidentialBreakerContext, value: unknown) {
          // Writes go to the mapped member: setting hardwareType changes hwVersion, and both names
          // then read the new value.
          this.set(member, value);
        }
      : undefined,
  });
}
