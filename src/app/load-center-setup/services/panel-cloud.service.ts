import { inject, Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { ResidentialBreakerPanelApi } from '../../cloud/services';
import { regardless, sleep } from '../../core/util/async';
import { isRefusal } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../session/app-session.service';

const logger = getLoggerForName('PanelCloudService');

const DISCOVER_TIMEOUT_MS = 10_000;
const CLAIM_PAUSE_MS = 2000;
const MAX_TRIES = 3;

export interface PanelClaim {
  panelId: string;
  residenceId: number;
  /** The cloud has the panel in that residence already. */
  isInResidence: boolean;
  /** Whose configuration the panel takes over. */
  replacedPanelId?: string | null;
}

/** The cloud's part in the set-up of a panel. */
export interface PanelCloud {
  discoverPanelById(panelId: string): Promise<{ residentialBreakerPanel?: Partial<ResidentialBreakerPanel> }>;
  claimPanel(claim: PanelClaim): Promise<void>;
  startForcedUpdateProcessById(panelId: string): Observable<string>;
  removePanelById(panelId: string): Promise<void>;
}

@Injectable({ providedIn: 'root' })
export class PanelCloudService implements PanelCloud {
  private readonly session = inject(AppSessionService);
  private readonly manager = inject(LoadCenterManagerService);
  private readonly panelApi = inject(ResidentialBreakerPanelApi);

  discoverPanelById(panelId: string): ReturnType<PanelCloud['discoverPanelById']> {
    return cloudCall(this.panelApi.discover(panelId), DISCOVER_TIMEOUT_MS);
  }

  async claimPanel({ panelId, residenceId, isInResidence, replacedPanelId }: PanelClaim): Promise<void> {
    if (isInResidence) {
      logger.warn(`the panel is in residence ${residenceId} already`);
      await this.session.loadBreakerPanelInfoById(panelId, true);
    } else {
      await writeOrAsk(
        () => this.manager.addPanelToResidence(panelId, residenceId),
        async () => {
          const { residentialBreakerPanel } = await this.discoverPanelById(panelId);
          const isClaimed = residentialBreakerPanel?.residenceId === residenceId;
          return isClaimed && !!(await this.session.loadBreakerPanelInfoById(panelId, true));
        },
      );
    }
    if (!replacedPanelId) return;
    await writeOrAsk(
      () => this.manager.replacePanelConfiguration(replacedPanelId, panelId),
      async () => {
        await this.session.loadResidentialBreakerPanelsAndBreakers();
        const panels = this.session.residentialBreakerPanels;
        return panels.has(panelId) && !panels.has(replacedPanelId);
      },
    );
  }

  startForcedUpdateProcessById(panelId: string): Observable<string> {
    return this.manager.startForcedUpdateProcessById(panelId);
  }

  removePanelById(panelId: string): Promise<void> {
    return this.manager.removePanelById(panelId);
  }
}

/**
 * A write without an answer may have happened all the same. If not, it is tried again: the hub has closed its access point
 * by now, so the person can't simply start over. Then a refusal isn't final: it may tell of the first try's success.
 */
async function writeOrAsk(
  write: () => Promise<unknown>,
  didHappen: () => Promise<boolean>,
  tries = MAX_TRIES,
): Promise<void> {
  const find = async () => (await didHappen()) || undefined;
  try {
    await replyOrFound(write(), find);
  } catch (error) {
    if (isRefusal(error) && tries < MAX_TRIES && (await regardless(find()))) return;
    if (isRefusal(error) || tries === 1) throw error;
    await sleep(CLAIM_PAUSE_MS);
    await writeOrAsk(write, didHappen, tries - 1);
  }
}
