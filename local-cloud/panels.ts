/*
 * Plays the hubs of breaker panels by answering orders in the store with delayed updates. react
 * passes each change to the panel or breaker handler, which schedules an effect through later; the
 * fields that the effect returns are written to the record. An effect may schedule the next step,
 * which is how an update moves through its stages. The pending timers are the only state kept
 * here, while orders live in the records, so one that was missed offline can be read again.
 */
import { removeWithChildren } from './engine.ts';
import { newerFirmware } from './firmware-catalogue.ts';
import { Change, Fields, Id, Row, Store } from './store.ts';

const PANEL = 'ResidentialBreakerPanel';
const BREAKER = 'ResidentialBreaker';
const CURRENT_RADIO = 'KXB7553000121';
/** How long a hub takes to hear of an order, and to install a firmware. */
const [ORDER_MS, INSTALL_MS] = [300, 2500];

const isComposite = (breaker: Row) => !!(breaker.hsbmaId || breaker.hsbmaId2);
const isMetering = (breaker: Row) => breaker.model === 'HSBMA' || isComposite(breaker);
/**
 * A breaker without a model counts as not smart. Metering breakers are ruled out first, so the two
 * factory resets never claim the same one.
 */
const isSmart = (breaker: Row) => !isMetering(breaker) && !/^NONE-/.test(breaker.model ?? 'NONE-');

/**
 * What a panel's hub does when an order is written into its record or a breaker's. Orders wait while it is offline.
 * A record's `simulatedUpdate` makes its next updates go wrong: "error", and for a panel "hang" or "old-version".
 */
export class Panels {
  private readonly timers = new Map<string, NodeJS.Timeout>();

  constructor(private readonly store: Store) {
    store.onChange((change) => this.react(change));
    // A new composite needs a first reading, or it would show none until one of its halves
    // changes.
    store.onAdd((model, record) => model === BREAKER && isComposite(record) && this.meter(record));
  }

  /** Forgets everything that hubs were still about to do. */
  stop(): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
    this.timers.clear();
  }

  private react({ event, model, record, before, changes }: Change): void {
    if (event === 'deleted') return;
    if (model === BREAKER) this.onBreakerOrder(record, changes);
    if (model !== PANEL) return;
    const isBack = record.online && !before.online;
    // An effect that comes due offline is dropped. On return the whole record is therefore read as
    // the order, and whatever still stands in it is carried out.
    this.onPanelOrder(record, isBack ? record : changes);
    if (isBack) for (const breaker of this.breakersOf(record.id)) this.onBreakerOrder(breaker, breaker);
  }

  private onBreakerOrder(breaker: Row, order: Fields): void {
    const later = (task: string, ms: number, effect: (breaker: Row) => Fields) =>
      this.later(BREAKER, breaker.id, task, ms, effect);
    if (order['remoteTrip'] === true) {
      const dead = { rmsCurrent: 0, rmsCurrent2: 0, power: 0, power2: 0 };
      // Clearing the flag marks the order as done; left true, it would trip the breaker again at
      // the next return.
      later('trip', ORDER_MS, () => ({ ...dead, currentState: 'SoftwareTrip', remoteTrip: false }));
    }
    if (order['updateStatus'] === 'STARTED') later('update', ORDER_MS, () => this.startBreakerUpdate(breaker.id));
    // Tests for the field's presence, as a current of 0 has to reach the composites too.
    if (breaker.model === 'HSBMA' && ('currentState' in order || 'rmsCurrent' in order)) {
      const composites = this.breakersOf(breaker.residentialBreakerPanelId);
      composites
        .filter((each) => [each.hsbmaId, each.hsbmaId2].includes(breaker.id))
        .forEach((each) => this.meter(each));
    }
  }

  private startBreakerUpdate(id: Id): Fields {
    this.later(BREAKER, id, 'update', INSTALL_MS, ({ simulatedUpdate, updateVersion = '', firmwareVersionSiLabs }) => {
      if (simulatedUpdate === 'error') return { updateStatus: 'ERROR' };
      // The chip is told by the first seven characters: for "02.01.15" a SiLabs version "02.01.10"
      // fits "02.01.1", so that field is updated. Without a match it is the BLE one.
      const chip = firmwareVersionSiLabs?.startsWith(updateVersion.slice(0, 7)) ? 'SiLabs' : 'BLE';
      return { updateStatus: '', updateAvailability: 'UP_TO_DATE', [`firmwareVersion${chip}`]: updateVersion };
    });
    return { updateStatus: 'UPDATING' };
  }

  /** A composite reports what its halves measure. */
  private meter({ id }: Row): void {
    // The halves are read when the timer fires, so changes to both within 300 ms end in one
    // reading.
    this.later(BREAKER, id, 'meter', ORDER_MS, ({ hsbmaId, hsbmaId2 }) => {
      const [first, second] = [hsbmaId, hsbmaId2].map((half) => this.store.get(BREAKER, half));
      // The second half's state is reported only while the first is "ManualON". A composite thus
      // shows "ManualON" only if both halves do; with the second at "SoftwareTrip" it shows that.
      return {
        currentState: (first?.currentState === 'ManualON' ? second : first)?.currentState,
        rmsCurrent: first?.rmsCurrent ?? 0,
        rmsCurrent2: second?.rmsCurrent ?? 0,
      };
    });
  }

  private onPanelOrder({ id }: Row, order: Fields): void {
    if (order['diagnosticData']?.CHECK_FOR_FIRMWARE)
      this.later(PANEL, id, 'check', ORDER_MS, (panel) => this.check(panel));
    if (order['updateStatus'] === 'STARTED') this.later(PANEL, id, 'update', ORDER_MS, (panel) => this.download(panel));
    for (const [flag, isReset] of Object.entries({ factoryResetBreaker: isSmart, factoryResetHSBMA: isMetering })) {
      if (order[flag] !== true) continue;
      this.later(PANEL, id, flag, ORDER_MS, () => {
        for (const breaker of this.breakersOf(id).filter(isReset)) removeWithChildren(this.store, BREAKER, breaker.id);
        // Counts again after the removal, and clears the flag so that the reset does not repeat.
        return { [flag]: false, breakerCount: this.breakersOf(id).length };
      });
    }
  }

  /** A check never disturbs an install. */
  private check({ id, updateStatus }: Row): Fields {
    if (updateStatus) return { diagnosticData: null };
    this.later(PANEL, id, 'check', ORDER_MS, (panel) => {
      // An update may have been ordered since the check began, so this is tested a second time.
      // The empty result leaves its progress alone.
      if (panel.updateStatus) return {};
      const release = newerFirmware(this.store, panel.model, panel.packageVer);
      return release
        ? { updateAvailability: 'UPDATE_AVAILABLE', updateVersion: release.version }
        : { updateAvailability: 'UP_TO_DATE' };
    });
    return { diagnosticData: null, updateAvailability: 'CHECKING' };
  }

  private download({ id, simulatedUpdate }: Row): Fields {
    if (simulatedUpdate !== 'hang') this.later(PANEL, id, 'update', INSTALL_MS, (panel) => this.install(panel));
    // updateStatus stays "STARTED" until the install ends, so a panel that was offline in between
    // begins the download anew on its return.
    return { updateAvailability: 'DOWNLOADING' };
  }

  private install({ id, simulatedUpdate, updateVersion }: Row): Fields {
    if (simulatedUpdate === 'error') return { updateStatus: '', updateAvailability: 'ERROR' };
    const ended = { updateStatus: '', updateAvailability: 'UP_TO_DATE' };
    // Reports success but leaves packageVer as it was.
    if (simulatedUpdate === 'old-version') return ended;
    // The radio follows later than the package: an order at 0 ms shows the download at 300, the
    // new package at 2800 and the radio version at 4050.
    this.later(PANEL, id, 'radio', INSTALL_MS / 2, () => ({ versionBSMRadio: CURRENT_RADIO }));
    return { ...ended, packageVer: updateVersion };
  }

  private breakersOf(residentialBreakerPanelId: Id): Row[] {
    return this.store.where(BREAKER, { residentialBreakerPanelId });
  }

  /** The newest order for a task replaces the one before it. */
  private later(model: string, id: Id, task: string, ms: number, effect: (record: Row) => Fields): void {
    const key = `${id}/${task}`;
    clearTimeout(this.timers.get(key));
    const act = () => {
      // Has to come before the effect, which may schedule its next step under the same key.
      // Deleting afterwards would lose that timer, and stop could no longer clear it.
      this.timers.delete(key);
      const record = this.store.get(model, id);
      const panel = model === PANEL ? record : this.store.get(PANEL, record?.residentialBreakerPanelId);
      // Judged when the timer fires, not when the order came: if the record is gone or its panel
      // offline, the effect does not run at all.
      if (record && panel?.online) this.store.update(model, id, effect(record));
    };
    this.timers.set(key, setTimeout(act, ms));
  }
}
