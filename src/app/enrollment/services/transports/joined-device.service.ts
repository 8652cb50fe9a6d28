import { inject, Injectable } from '@angular/core';
import { assertPromise } from '../../../core/util/errors';
import { retryLoop } from '../../../core/util/retry';
import { NEVER_JOINED } from '../../models/join-process';
import { DEVICE_KINDS, EnrolledDevice } from '../device-kinds';
import { VantraSmartEnrollmentContextService } from '../vantra-smart-enrollment-context.service';

const BACK_ONLINE_WAIT = { max: 30, delay: 2000 };

/** What the cloud knows of the device that got the network, which need not be the one that the flow began with. */
@Injectable({ providedIn: 'root' })
export class JoinedDeviceService {
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly kinds = inject(DEVICE_KINDS);

  get record(): (EnrolledDevice & { connected?: boolean }) | undefined {
    return this.kind.table.find(({ serial }) => serial === this.context.deviceSerial);
  }

  /** Fails, as with any wrong password, when a device that the home knows stays offline. */
  async expectOnline(stop: AbortSignal): Promise<void> {
    const { kind, record } = this;
    if (!record) return;
    const expectOnline = async () => {
      await kind.manager.loadById(record.id);
      await assertPromise(kind.table.get(record.id)?.connected !== false, NEVER_JOINED);
    };
    await retryLoop(expectOnline, BACK_ONLINE_WAIT, stop);
  }

  private get kind() {
    return this.kinds[this.context.targetApiTypeConfig.registrationApiType];
  }
}
