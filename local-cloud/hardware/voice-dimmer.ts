import { randomBytes } from 'node:crypto';
import type { Fields } from '../store.ts';
import { Device, DeviceState } from './device.ts';
import { Answer, DeviceRequest, ok } from './exchange.ts';

/** A dimmer with Alexa inside, which signs in to Amazon with a code that the phone fetches for it. */
export class VoiceDimmer extends Device {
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
          accessToken: this.exchange(request.body ?? {}) ?? '',
        });
        if (this.state['accessToken']) this.report({ configuredAmazon: true });
        return ok();
      case 'GET amazon/status':
        return accessToken && ++this.statusReads > 1
          ? ok({ accountLink: 'ACTIVE', accountLinkError: 'SUCCESS', accessToken })
          : ok({ accountLink: 'INACTIVE', accountLinkError: 'SUCCESS', accessToken: '' });
      default:
        return super.answer(request);
    }
  }

  /** The access token for a code that Amazon gave out for this device. A code works once. */
  private exchange({ authorizationCode }: Fields): string | undefined {
    const { store } = this.hardware;
    const grant = store.get('AmazonCode', authorizationCode);
    if (grant?.serial !== this.id || grant.codeChallenge !== this.state['codeChallenge']) return undefined;
    store.remove('AmazonCode', grant.id);
    return `Atza|${randomBytes(16).toString('hex')}`;
  }
}
