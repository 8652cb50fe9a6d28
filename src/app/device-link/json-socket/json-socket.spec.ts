/*
 * Tests the socket and the transport over a link held in memory. setUp joins a JsonSocket to a
 * link that records its writes and delivers whatever is pushed into incoming, then makes that
 * socket the source of an HttpTransport. The first group follows packets through cutting, joining,
 * failed writes and a change of link; the second checks what a request puts on the wire and which
 * record answers it.
 */
import { firstValueFrom, lastValueFrom, Subject, toArray } from 'rxjs';
import { liveRecord } from '../../core/util/live-record';
import { RxDuplex } from '../../core/util/streams';
import { HttpTransport } from './http-transport';
import { ByteDuplex, JsonSocket, JsonSocketOptions } from './json-socket';
import { Chunk, JsonSocketUtility } from './json-socket-utility';
import { TransformLayer, TransformLayerContext } from './transform-layer';

/** A link whose writes are kept, and end as `onWrite` says. */
function makeLink(onWrite: (count: number) => unknown = () => undefined) {
  const link: ByteDuplex = new RxDuplex();
  const written: ArrayBuffer[] = [];
  const incoming = new Subject<Chunk>();
  // push returns the new length, so onWrite gets 1 for the first write. A promise that it returns
  // keeps the write open, and a rejected one fails it.
  link.bind((chunk) => onWrite(written.push(chunk)), incoming);
  // Decodes chunk by chunk, so it suits only tests whose writes do not cut a character.
  return { link, written, incoming, text: () => written.map((chunk) => JsonSocketUtility.parseString(chunk)).join('') };
}

function setUp(options?: Partial<JsonSocketOptions>, onWrite?: (count: number) => unknown) {
  const socket = new JsonSocket(options);
  const far = makeLink(onWrite);
  const values: unknown[] = [];
  const http = new HttpTransport();
  socket.bufferLayer.pipe(far.link);
  socket.jsonLayer.getResponseStream().subscribe((value) => values.push(value));
  http.setSocketRequestSource(socket);
  return { socket, values, http, ...far };
}

/**
 * A timer runs after the promise callbacks that are already queued, and after those that they
 * queue in turn.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

describe('the socket', () => {
  // Brackets and quotes add 4 to the x's. 19 bytes and the terminator just fill one write of 20;
  // 44 and the terminator make 45, which leaves 5 for a third.
  it.each([
    [19, [20]],
    [44, [20, 20, 5]],
  ])('cuts %i bytes of JSON and the terminator into %j', async (length, sizes) => {
    const { socket, written } = setUp();
    await socket.jsonLayer.transmit(['x'.repeat(length - 4)]);
    expect(written.map(({ byteLength }) => byteLength)).toEqual(sizes);
  });

  it('carries text beyond ASCII whole, in writes that fit the link', async () => {
    const { socket, written, incoming, values } = setUp();
    // The symbols take 3 and 4 bytes in UTF-8, so cuts every 20 bytes fall inside some of them.
    // Decoding each chunk alone would garble those.
    const value = { passphrase: `crème brûlée ${'☕🔑'.repeat(9)}` };
    await socket.jsonLayer.transmit(value);
    written.forEach((chunk) => incoming.next(chunk));
    expect(Math.max(...written.map(({ byteLength }) => byteLength))).toBe(20);
    expect(values).toEqual([value]);
  });

  // In the third row the last piece has no terminator yet and so gives no value.
  it.each([
    ['two packets in a chunk', ['{"a":1}\0{}\0'], [{ a: 1 }, {}]],
    ['a packet over three chunks', ['{"a', '":1', '}\0'], [{ a: 1 }]],
    ['the rest of a chunk waits', ['1\0{"a', '":1}\0[2'], [1, { a: 1 }]],
    ['no JSON and a lone terminator are texts', ['abc\0\0{}\0'], ['abc', '', {}]],
    ['a list of bytes', [[0x7b, 0x7d, 0]], [{}]],
  ])('receives: %s', (_, chunks, expected) => {
    const { incoming, values } = setUp();
    chunks.forEach((chunk) => incoming.next(chunk));
    expect(values).toEqual(expected);
  });

  // With its terminator kept, the packet is no longer valid JSON and comes out as text.
  it('leaves an inclusive terminator in the text', () => {
    const { incoming, values } = setUp({ inclusiveTerminator: true });
    incoming.next('{}\0');
    expect(values).toEqual(['{}\0']);
  });

  // Packets are joined inside the socket, ahead of its listeners, so the JSON listener gets the
  // start that it missed. The text listener gets only the chunk that came after it subscribed.
  it('gives a late listener the whole packet, and a listener to text its chunks', async () => {
    const { socket, incoming } = setUp();
    incoming.next('{"a"');
    const answers = ['json', 'text'].map((type) => firstValueFrom(socket.send({}, type)));
    incoming.next(':1}\0');
    expect(await Promise.all(answers)).toEqual([{ a: 1 }, ':1}\0']);
  });

  it('drops the rest of a message after a failed write, and sends the next ones unmixed', async () => {
    const { socket, text } = setUp({ maxPacketSize: 2 }, (count) => count === 2 && Promise.reject('lost'));
    const outcomes = await Promise.allSettled([111111, 2222, 333].map((value) => socket.jsonLayer.transmit(value)));
    expect(outcomes).toMatchObject([{ reason: 'lost' }, { status: 'fulfilled' }, { status: 'fulfilled' }]);
    // The failed second write is recorded too, hence four 1s; the other two pieces of that message
    // are dropped. The terminator is written \x00 here because \0 before a digit would be an octal
    // escape, which modules forbid.
    expect(text()).toBe('11112222\x00333\0');
  });

  it('lets nothing of one link reach the next', async () => {
    let finishWrite!: () => void;
    const { socket, incoming, values } = setUp({ maxPacketSize: 2 }, () => new Promise<void>((r) => (finishWrite = r)));
    const sending = socket.jsonLayer.transmit({ for: 'the first' });
    // Ends in the middle of both a packet and a character.
    incoming.next([0x7b, 0x22, 0xe2, 0x98]);
    // finishWrite is set only once the first write has begun.
    await settle();
    const next = makeLink();
    socket.bufferLayer.pipe(next.link);
    // The old write ends after the switch, when the pieces behind it must already be gone from the
    // queue; that is why sending rejects.
    finishWrite();
    await expect(sending).rejects.toBeDefined();
    await socket.jsonLayer.transmit(2);
    next.incoming.next(JsonSocketUtility.parseArrayBuffer('{}\0'));
    expect(next.text()).toBe('2\0');
    expect(values).toEqual([{}]);
  });
});

describe('the transport', () => {
  // An empty object is truthy and stays in the request, whereas a body of 0 is removed as blank.
  // responseType steers the reply and does not go on the wire.
  it.each([
    [{ body: {} }, ',"body":{}'],
    [{ body: liveRecord({ on: false }), responseType: 'json' }, ',"body":{"on":false}'],
    [undefined, ''],
    [{ body: 0 }, ''],
  ])('sends the options %j once, however many listen', async (options, body) => {
    const { http, text } = setUp();
    const replies = http.get('status', options);
    replies.subscribe();
    replies.subscribe();
    await settle();
    expect(text()).toBe(`{"method":"GET","url":"status"${body}}\0`);
  });

  it('takes the first record of its method and address, also before its last write has ended', async () => {
    const reply = { method: 'GET', url: 'status', code: 500 };
    const records = ['abc', null, { ...reply, method: 'PUT' }, { ...reply, url: 'networks' }, reply, reply];
    // At 100 bytes the request fits in one write, so the write that never ends is also its last.
    const { http, incoming } = setUp({ maxPacketSize: 100 }, () => {
      records.forEach((record) => incoming.next(`${JSON.stringify(record)}\0`));
      return new Promise(() => undefined);
    });
    const all: unknown[] = [];
    http.get('status', { useDefaultResolver: false }).subscribe((record) => all.push(record));
    expect(await lastValueFrom(http.get('status').pipe(toArray()))).toEqual([reply]);
    expect(all).toEqual(records);
  });

  it('ends without a reply when it has no source', async () => {
    // Without toArray, lastValueFrom would reject because the stream ends empty.
    expect(await lastValueFrom(new HttpTransport().get('status').pipe(toArray()))).toEqual([]);
  });

  it('sends the finished record through a layer, and nothing when the layer fails', async () => {
    const { http, text } = setUp();
    const wrapping = TransformLayer.createLayer((record) => ({ wrapped: record }), String);
    // Throws while the request is being prepared, before the socket is asked to send.
    const failing = TransformLayer.createLayer(() => JSON.parse('') as unknown, String);
    // Clearing a layer that was not added changes nothing.
    const context = TransformLayerContext.wrap(http).pipe(failing).clear(wrapping);
    await expect(firstValueFrom(http.get('a'))).rejects.toThrow();
    context.clear(failing).pipe(wrapping);
    http.get('b').subscribe();
    await settle();
    expect(text()).toBe('{"wrapped":{"method":"GET","url":"b"}}\0');
  });
});
