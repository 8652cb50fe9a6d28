import type { Observable, OperatorFunction } from 'rxjs';
import { AsyncGuard } from '../../core/util/async';
import type { HomeKitPluginApiStateChangeEvent } from './hm-change-events';
import { HomeKitOperations, homeKitOperations, HomeKitPluginApi } from './homekit-plugin-api';

/** A call that never ends would hold up all later ones, and the overlay that waits for them. */
const CALL_TIMEOUT_MS = 30_000;
/** A person scans a code and answers the phone's questions meanwhile. */
const SETUP_TIMEOUT_MS = 300_000;

export interface HomeKitApiDriver extends HomeKitPluginApi {}

/** The one way to HomeKit, or to its mock: calls go one at a time. */
export class HomeKitApiDriver extends AsyncGuard {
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
    return this.run(() => this.api.addAndSetupAccessories(homeId), { timeout });
  }

  onStateChange(): Observable<HomeKitPluginApiStateChangeEvent> {
    return this.defer(() => this.api.onStateChange());
  }
}

for (const name of homeKitOperations) {
  (HomeKitApiDriver.prototype as unknown as HomeKitOperations)[name] ??= function (this: HomeKitApiDriver, ...args) {
    return this.run(() => (this.api as unknown as HomeKitOperations)[name](...args), { timeout: CALL_TIMEOUT_MS });
  };
}
