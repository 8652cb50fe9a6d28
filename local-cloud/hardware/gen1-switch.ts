/*
 * Models a switch that answers plain HTTP-style routes with a leading slash. It narrows the routes
 * of `Device` to three and hands requests from the home network to an `UpdateServer`, whose
 * callback restarts the switch with the new version.
 */
import type { Fields } from '../store.ts';
import { Device, DeviceState } from './device.ts';
import { Answer, DeviceRequest, isOlder } from './exchange.ts';
import { UpdateServer } from './update-server.ts';

const routes = new Set(['/status', '/networks', '/wifi/join']);

/** Has no Bluetooth: it is set up on its own access point, and updated in the home network. */
export class Gen1Switch extends Device {
  override readonly gatt = undefined;
  /**
   * Once back, the restart sets `ota` to false in the cloud record, which closes `respondAtHome`
   * again.
   */
  private readonly updateServer = new UpdateServer(this, (version) => this.restart(version, { ota: false }));

  protected override get accessPointName(): string {
    return this.state.name;
  }

  defaults({ suffix }: DeviceState): Fields {
    return { name: `Harlund Device ${suffix}`, imageBytes: 0 };
  }

  override respondAtHome(request: DeviceRequest): Promise<Answer> | undefined {
    return this.record?.ota ? this.updateServer.respond(request) : undefined;
  }

  protected override answer(request: DeviceRequest): Answer | undefined {
    return routes.has(request.url) ? super.answer({ ...request, url: request.url.slice(1) }) : undefined;
  }

  protected override cloudSettings(body?: Fields): Partial<DeviceState> {
    // Version 1.0.9, for example, drops the key it was sent.
    return { ...super.cloudSettings(body), ...(isOlder(this.state.version, '1.1.0') && { registerKey: null }) };
  }
}
