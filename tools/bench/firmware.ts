/** Holds the sending phase of both firmware transfers against bare loops over the same link. */
import { once } from 'node:events';
import { AddressInfo, connect, createServer } from 'node:net';
import { Subject } from 'rxjs';
import { makeImage } from '../../local-cloud/hardware/firmware.ts';
import { LocalOtaTransferStateMachine } from '../../src/app/firmware/models/local-ota-transfer.ts';
import { BleOtaServer } from '../../src/app/firmware/services/ble-ota-server.ts';
import { report } from './support/measure.ts';

const image = new Uint8Array(makeImage('2.0.0', 600_000));
const mtu = 185;

// The link is a socket on this computer whose far end acknowledges each write: faster than any radio.
const device = createServer((socket) => socket.on('data', () => socket.write('1'))).listen(0, '127.0.0.1');
// Before the server listens, `address()` has no port to give.
await once(device, 'listening');
const link = connect({ port: (device.address() as AddressInfo).port, host: '127.0.0.1', noDelay: true });
/**
 * Resolves on the next data from the far end, whichever write it answers. Callers must therefore
 * wait for one write before they begin another.
 */
async function write(bytes: Uint8Array): Promise<void> {
  link.write(bytes);
  await once(link, 'data');
}

async function bareLoop(size: number, headerSize: number): Promise<void> {
  // With 181 bytes a piece, an image of 600,000 bytes takes 3315 writes, the last of 166 bytes,
  // because `subarray` stops at the end of the image. The header is joined on by a copy, so the
  // loop bears that cost too.
  for (let offset = 0; offset < image.length; offset += size) {
    await write(Buffer.concat([Buffer.alloc(headerSize), image.subarray(offset, offset + size)]));
  }
}

async function sendPieces(): Promise<void> {
  const context = { metadata: { version: '2.0.0' }, blockSize: 1024, download: async () => image };
  const machine = new LocalOtaTransferStateMachine(context);
  await machine.download();
  await machine.sendImage(write);
}

async function sendFrames(): Promise<void> {
  const messages = new Subject<unknown>();
  let received = 0;
  const writeFrame = async (frame: ArrayBuffer) => {
    await write(new Uint8Array(frame));
    // Each frame has 4 bytes that are not part of the image. The sum must meet the image's length
    // exactly, for only then does the far end report the download as done.
    received += frame.byteLength - 4;
    if (received === image.length)
      messages.next({ method: 'PUT', url: 'ota/transferStatus', body: { status: 'DOWNLOADED' } });
  };
  const served = new BleOtaServer(
    { messages, mtu, isOpen: () => true, send: async () => undefined, writeFrame },
    { version: '2.0.0', image, signature: image, status: {}, onOffsetChange() {}, nextSequenceNumber: () => 1 },
  ).serve();
  const body = { version: '2.0.0', offset: 0, length: image.length, externalTransport: true };
  // Comes after `serve()` has been called but before its promise is awaited. A `Subject` keeps
  // nothing for late subscribers, and awaiting first would hold up the very request that starts
  // the transfer.
  messages.next({ method: 'GET', url: 'ota/block', body });
  await served;
}

/** Of the shortest of several rounds: what else the machine does can only add to a time. */
async function ratio(...pair: (() => Promise<void>)[]): Promise<number> {
  const shortest = [Infinity, Infinity];
  for (let round = 0; round < 15; round++) {
    // The two take turns within each round, so a slow spell of the machine is likely to touch
    // both. A result of 1.5 means that the first took half as long again as the second.
    for (const [index, send] of pair.entries()) {
      const start = performance.now();
      await send();
      shortest[index] = Math.min(shortest[index], performance.now() - start);
    }
  }
  return shortest[0] / shortest[1];
}

report('600 kB over Wi-Fi, against a bare loop', await ratio(sendPieces, () => bareLoop(1024, 0)), 2);
// Both sides send frames of at most 185 bytes, 181 of them image, so the ratio shows the cost of
// the code and not of a different frame size.
report('600 kB over Bluetooth, against a bare loop', await ratio(sendFrames, () => bareLoop(mtu - 4, 4)), 2);
// The open connection would otherwise keep the server, and with it the process, alive.
link.destroy();
device.close();
