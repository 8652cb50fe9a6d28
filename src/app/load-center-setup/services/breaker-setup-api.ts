import type { Observable } from 'rxjs';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import type { BreakerDiscoveryProgress } from '../../load-center/models/breaker-setup';

/** Where breakers are read and written: in the cloud, or on the hub that the phone is connected to. */
export interface BreakerSetupApi {
  loadBreakerPanelInfoById(panelId: string): Promise<ResidentialBreakerPanel>;
  getBreakersByPanelId(panelId: string): Promise<ResidentialBreaker[]>;
  runBreakerDiscoveryProcessByPanelId(panelId: string): Observable<BreakerDiscoveryProgress>;
  createBreakerById(breakerId: string, attributes: ResidentialBreaker): Promise<ResidentialBreaker>;
  patchBreakerById(breakerId: string, changes: Partial<ResidentialBreaker>): Promise<unknown>;
  removeBreakerById(breakerId: string): Promise<unknown>;
  setBreakerIdentifyStateById(breakerId: string, active: boolean): Promise<unknown>;
}
