/*
 * Scans for what the bridges hear, lists it and passes the chosen entries on to the join step. A
 * scan empties the selection and the list, then the subclass's loadEntries() supplies new entries,
 * from which the rows are derived. confirm() stores the choice in the shared enrollment context
 * before it navigates.
 */
import { computed, Directive, inject, signal } from '@angular/core';
import { EstimatedProgressTimer } from '../../core/util/estimated-progress-timer';
import { pageLoad } from '../../ui/pages/page-load';
import type { NodeScanEntry } from '../models/accessory-property-bindings';
import { HomekitEnrollmentApiService } from '../services/homekit-enrollment-api.service';
import { HomekitEnrollmentContextService } from '../services/homekit-enrollment-context.service';
import { HomekitEnrollmentStartupFlowRouterService } from '../services/homekit-enrollment-startup-flow-router.service';

/** A page that chooses among what the bridges hear. It scans on every entry. */
@Directive()
export abstract class BridgeScanPageBase {
  private readonly flows = inject(HomekitEnrollmentStartupFlowRouterService);
  protected readonly api = inject(HomekitEnrollmentApiService);
  protected readonly context = inject(HomekitEnrollmentContextService);

  private readonly entries = signal<NodeScanEntry[]>([]);
  /**
   * Only a missing rssi becomes NaN; a reading of 0 is kept.
   */
  protected readonly rows = computed(() =>
    this.entries().map((entry) => ({ value: entry, label: this.labelOf(entry), signalStrength: entry.rssi ?? NaN })),
  );
  protected readonly load = pageLoad();
  protected readonly timer = new EstimatedProgressTimer(60_000);
  protected abstract readonly selection: { isSelected(entry: NodeScanEntry): boolean; resetSelection(): void };

  ionViewWillEnter(): Promise<void> {
    return this.scan();
  }

  ionViewWillLeave(): void {
    this.timer.stop();
  }

  protected abstract labelOf(entry: NodeScanEntry): string;

  protected abstract loadEntries(): Promise<NodeScanEntry[]>;

  protected scan(): Promise<void> {
    this.timer.start();
    this.selection.resetSelection();
    this.entries.set([]);
    // The timer completes after success and failure alike. The list was emptied above, so a failed
    // scan shows no entries of an earlier one.
    return this.load.run(
      () => this.loadEntries().finally(() => this.timer.complete()),
      (entries) => this.entries.set(entries),
    );
  }

  protected confirm(): Promise<boolean> {
    // Filters the present entries, so nothing from an earlier scan can slip in. With none selected
    // the list is empty.
    this.context.targetBridgePeripherals = this.entries().filter((entry) => this.selection.isSelected(entry));
    return this.flows.navigateTo('bridge-peripheral-join');
  }
}
