import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { sleep } from '../../core/util/async';
import { BleOtaServer } from './ble-ota-server';

describe('BleOtaServer', () => {
  const image = Uint8Array.from({ length: 400 }, (_, index) => index);
  let messages: Subject<unknown>;
  let sent: unknown[];
  let frames: { offset: number; length: number; time: number }[];
  let writeMs: number;
  let server: BleOtaServer;
  let outcome: unknown;

  const serve = () =>
    void server.serve().then(
      () => (outcome = 'served'),
      (error) => (outcome = error),
    );
  async function ask(method: string, url: string, body?: object, ms = 0) {
    messages.next({ method, url, body });
    await vi.advanceTimersByTimeAsync(ms);
    return sent.at(-1);
  }
  const askForBlock = (fields: object, ms?: number) =>
    ask('GET', 'ota/block', { version: '1.0.1', offset: 0, length: 400, externalTransport: true, ...fields }, ms);

  beforeEach(() => {
    vi.useFakeTimers({ now: 1_000_000 });
    [messages, sent, frames, writeMs, outcome] = [new Subject(), [], [], 0, undefined];
    let sequenceNumber = 0;
    const writeFrame = async (frame: ArrayBuffer) => {
      frames.push({
        offset: new DataView(frame).getUint32(0),
        length: frame.byteLength - 4,
        time: Date.now() % 1_000_000,
      });
      if (writeMs) await sleep(writeMs);
    };
    server = new BleOtaServer(
      { messages, mtu: 150, isOpen: () => true, send: async (message) => sent.push(message), writeFrame },
      {
        version: '1.0.1',
        image,
        signature: Uint8Array.of(255),
        status: {},
        onOffsetChange() {},
        nextSequenceNumber: () => ++sequenceNumber,
      },
    );
  });
  afterEach(() => {
    server.close();
    vi.useRealTimers();
  });

  it("answers a request that came right behind the manifest's reply, but not that reply", async () => {
    messages.next({ method: 'PUT', url: 'ota/manifest', code: 200 });
    await ask('GET', 'ota/signature');
    serve();
    await ask('PUT', 'ota/block', { any: 1 });
    expect(sent).toEqual([
      { method: 'GET', url: 'ota/signature', code: 200, body: { signature: '/w==' }, sequenceNumber: 1 },
      { method: 'PUT', url: 'ota/block', code: 400, body: { any: 1 }, sequenceNumber: 2 },
    ]);
  });

  it.each([
    [{ version: '1.0.0', offset: -1 }, 412, { error: 'ERR_VERSION_MISMATCH', message: 'expected 1.0.0 to be 1.0.1' }],
    [{ offset: 1.5 }, 412, { error: 'ERR_INVALID_OFFSET' }],
    [{ length: 0 }, 412, { error: 'ERR_INVALID_LENGTH' }],
    [{ offset: 399, length: 9, externalTransport: false }, 200, { offset: 399, length: 9, data: 'jw==' }],
  ])('answers the block request %j', async (fields, code, body) => {
    serve();
    expect(await askForBlock(fields)).toMatchObject({ code, body });
    expect(frames).toEqual([]);
  });

  it.each([
    [
      'fill the MTU',
      { length: 200 },
      0,
      [
        [0, 146, 0],
        [146, 54, 0],
      ],
    ],
    [
      "end at the image's last byte",
      { offset: 300, length: 1e12, externalFramePayloadSize: 60 },
      0,
      [
        [300, 60, 0],
        [360, 40, 0],
      ],
    ],
    [
      'keep their spacing',
      { length: 200, maxSendInterval: 5 },
      2,
      [
        [0, 146, 0],
        [146, 54, 5],
      ],
    ],
    [
      'wait no longer than a slow write',
      { length: 200, maxSendInterval: 5 },
      8,
      [
        [0, 146, 0],
        [146, 54, 8],
      ],
    ],
  ])('frames %s', async (_, fields, ms, expected) => {
    writeMs = ms;
    serve();
    await askForBlock(fields, 100);
    expect(frames.map(({ offset, length, time }) => [offset, length, time])).toEqual(expected);
  });

  it("takes a report's own fields only, and the last report ends frames and serving", async () => {
    writeMs = 10;
    serve();
    await askForBlock({}, 5);
    expect(await ask('PUT', 'ota/transferStatus', { status: 'ERROR', stray: {} }, 100)).toEqual(
      expect.objectContaining({ body: { status: 'ERROR', offset: 0 } }),
    );
    expect([frames.length, outcome]).toEqual([1, 'served']);
  });

  it('counts silence from the last frame', async () => {
    serve();
    await askForBlock({ maxSendInterval: 40_000 }, 139_000);
    expect(outcome).toBeUndefined();
    await vi.advanceTimersByTimeAsync(1000);
    expect(outcome).toMatchObject({ code: 'ERR_STREAM_BROKEN' });
  });
});
