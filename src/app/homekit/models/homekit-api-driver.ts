import type { Observable, OperatorFunction } from 'rxjs';
import { AsyncGuard, AsyncQueue, untilAborted } from '../../core/util/async';
import type { HomeKitPluginApiStateChangeEvent } from './hm-change-events';
import { HomeKitOperation, HomeKitOperations, homeKitOperations, HomeKitPluginApi } from './homekit-plugin-api';

/** A call that never ends would hold up all later ones, and the overlay that waits for them. */
const CALL_TIMEOUT_MS = 30_000;
/** A person scans a code and answers the phone's questions meanwhile. */
const SETUP_TIMEOUT_MS = 300_000;

/** What goes out to an accessory, which may not answer. The phone itself answers everything else. */
const accessoryOperations: readonly HomeKitOperation[] = [
  'identifyAccessory',
  'pingAccessoryNotifications',
  'readAllAccessoryCharacteristics',
  'readCharacteristic',
  'removeAccessoryFromHome',
  'setAccessoryScopeNotificationsEnabled',
  'setCharacteristicNotificationsEnabled',
  'unblockAccessory',
  'writeCharacteristic',
];

export interface HomeKitApiDriver extends HomeKitPluginApi {}

/**
 * The one way to HomeKit, or to its mock. Calls go one at a time, but each accessory has a queue of its own: one that
 * does not answer holds up no other.
 */
export class HomeKitApiDriver extends AsyncGuard {
  private readonly accessoryQueues = new Map<string, AsyncQueue>();
  protected mockApi?: HomeKitPluginApi;

  constructor(
    private readonly pluginApi: HomeKitPluginApi,
    ...operators: OperatorFunction<unknown, unknown>[]
  ) {
    super(operators);
  }

  /** A stream of changes that is open keeps the source that it had. */
  get api(): HomeKitPluginApi {
    return (this.isMocked && this.mockApi) || this.pluginApi;
  }

  addAndSetupAccessories(homeId: string, timeout = SETUP_TIMEOUT_MS): Promise<unknown> {
    return this.run(() => this.api.addAndSetupAccessories(homeId), { timeout, queue: new AsyncQueue() });
  }

  onStateChange(): Observable<HomeKitPluginApiStateChangeEvent> {
    return this.defer(() => this.api.onStateChange());
  }

  /**
   * Counts the limit from the call on: a silent accessory holds up its own next calls too, each for as long. A call whose
   * time is over before its turn is not made any more.
   */
  protected async callAccessory<T>(accessoryId: string, call: () => Promise<T>): Promise<T> {
    const limit = new AbortController();
    const timer = setTimeout(() => limit.abort(AsyncQueue.ERR_TIMEOUT), CALL_TIMEOUT_MS);
    const callInTime = () => {
      limit.signal.throwIfAborted();
      return call();
    };
    const turn = this.run(callInTime, { timeout: CALL_TIMEOUT_MS, queue: this.queueOf(accessoryId) });
    return untilAborted(turn, limit.signal).finally(() => clearTimeout(timer));
  }

  protected queueOf(accessoryId: string): AsyncQueue {
    const queue = this.accessoryQueues.get(accessoryId) ?? new AsyncQueue();
    this.accessoryQueues.set(accessoryId, queue);
    return queue;
  }
}

for (const name of homeKitOperations) {
  (HomeKitApiDriver.prototype as unknown as HomeKitOperations)[name] ??= function (this: HomeKitApiDriver, ...args) {
    const call = () => (this.api as unknown as HomeKitOperations)[name](...args);
    return accessoryOperations.includes(name)
      ? this.callAccessory(args[1] as string, call)
      : this.run(call, { timeout: CALL_TIMEOUT_MS });
  };
}
