import { filter, tap } from 'rxjs';
import { AsyncQueue, regardless, sleep } from '../../core/util/async';
import { assert } from '../../core/util/errors';
import { RxDuplex } from '../../core/util/streams';
import { Chunk } from '../json-socket/json-socket-utility';
import { BleCentralDevice, isLinkDown } from './ble-central-device';
import { CharacteristicRef } from './peripheral-record';

export class BleCentralDeviceSocketHooks {
  static readonly configDefaults = { maxSendInterval: 0 };

  /** `open` asks for `targetMtu`. */
  canSetMtu = false;
  targetMtu = 150;
  /** Least ms between two writes. */
  maxSendInterval = BleCentralDeviceSocketHooks.configDefaults.maxSendInterval;
}

const CLOSED = 'socket_closed';

/** Bytes both ways over two characteristics of a device, which may be filled in until it is opened. */
export class BleCentralDeviceSocket extends RxDuplex<ArrayBuffer, Chunk> {
  readonly hooks = new BleCentralDeviceSocketHooks();

  private readonly writes = new AsyncQueue();
  private lastWriteTime = -Infinity;
  private isLinked = false;
  private opening?: Promise<void>;

  constructor(
    private readonly device: BleCentralDevice,
    private readonly transmitCharacteristic: CharacteristicRef,
    private readonly receiveCharacteristic: CharacteristicRef,
  ) {
    super();
    this.bind((chunk) => this.writes.add(() => this.write(chunk)));
    device.connectionStateEvents.pipe(filter(isLinkDown)).subscribe(() => void this.close());
  }

  isOpen(): boolean {
    return this.isLinked;
  }

  /** Resolves when no reply can be missed any more. A failure leaves the device disconnected. */
  async open(): Promise<void> {
    if (this.isLinked) return;
    await (this.opening ??= this.establish().finally(() => (this.opening = undefined)));
  }

  /** The connection stays. */
  async close(): Promise<void> {
    this.isLinked = false;
    this.receiver.clearSource();
  }

  private async establish(): Promise<void> {
    const { device, hooks } = this;
    try {
      const connecting = device.waitForConnectEvent();
      device.connect();
      device.setDiscovery(await connecting);
      device.connected = true;
      if (hooks.canSetMtu) await device.requestMtu(hooks.targetMtu);
      await this.listen();
      assert(device.connected && this.receiver.hasActiveSource(), CLOSED);
      this.isLinked = true;
    } catch (error) {
      await this.close();
      await regardless(device.disconnect());
      throw error;
    }
  }

  private listen(): Promise<void> {
    return new Promise((resolve, reject) => {
      const notifications = this.device.startBufferNotification(this.receiveCharacteristic, resolve);
      this.setReceiverSource(notifications.pipe(tap({ error: reject, unsubscribe: () => reject(new Error(CLOSED)) })));
    });
  }

  private async write(chunk: ArrayBuffer): Promise<void> {
    const pause = Math.min(this.lastWriteTime - Date.now(), 0) + this.hooks.maxSendInterval;
    if (pause > 0) await sleep(pause);
    assert(this.isLinked, CLOSED);
    this.lastWriteTime = Date.now();
    await this.device.writeBuffer(this.transmitCharacteristic, chunk);
  }
}
