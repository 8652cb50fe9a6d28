/*
 * Simulates a dimmer that signs in to Amazon by itself. The phone reads its serial number and code
 * challenge, puts back an authorization code, and then polls the status until the account is
 * linked. Other requests go to the base device.
 */
import { randomBytes } from 'node:crypto';
import { exchangeAmazonCode } from '../outside/amazon.ts';
import type { Fields } from '../store.ts';
import { Device, DeviceState } from './device.ts';
import { Answer, DeviceRequest, ok } from './exchange.ts';

/** A dimmer with Alexa inside, which signs in to Amazon with a code that the phone fetches for it. */
export class VoiceDimmer extends Device {
  /**
   * Counts status reads since the last code, but only while there is a token.
   */
  private statusReads = 0;

  defaults({ suffix }: DeviceState): Fields {
    return { name: `HDV_${suffix}`, codeChallenge: randomBytes(13).toString('hex'), accessToken: '' };
  }

  protected override answer(request: DeviceRequest): Answer | undefined {
    const { codeChallenge, accessToken } = this.state;
    switch (`${request.method} ${request.url}`) {
      case 'GET amazon/attributes':
        return ok({ deviceSerialNumber: this.id, productId: 'QVD01', codeChallenge });
      case 'PUT amazon/token':
        this.statusReads = 0;
        this.change({
          authorizationCode: request.body?.authorizationCode,
          accessToken:
            exchangeAmazonCode(this.hardware.store, request.body ?? {}, { serial: this.id, codeChallenge }) ?? '',
        });
        // This reads the state anew, because the accessToken taken above is from before the
        // change.
        if (this.state['accessToken']) this.report({ configuredAmazon: true });
        return ok();
      case 'GET amazon/status':
        // After a successful exchange the first read still says INACTIVE and the second says
        // ACTIVE, so the app has to poll.
        return accessToken && ++this.statusReads > 1
          ? ok({ accountLink: 'ACTIVE', accountLinkError: 'SUCCESS', accessToken })
          : ok({ accountLink: 'INACTIVE', accountLinkError: 'SUCCESS', accessToken: '' });
      default:
        return super.answer(request);
    }
  }
}
