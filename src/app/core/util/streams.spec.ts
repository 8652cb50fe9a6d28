/*
 * Checks the stream helpers with subjects that are fed by hand, so most results can be read right
 * after each step. The tests cover who is still subscribed, what outlives a replaced or failed
 * source, and the order in which layered connections send and receive. Only the duplex tests wait,
 * since transmitting is asynchronous.
 */
import { concat, firstValueFrom, from, Observable, of, Subject, throwError } from 'rxjs';
import { bufferUntil, PivotObservable, RxDuplex, splitMap } from './streams';
import { RxSubscriptionContext } from './subscriptions';

/**
 * The array is returned while the subscription still runs, so values that are emitted later appear
 * in it too.
 */
function collect<T>(stream: Observable<T>): T[] {
  const values: T[] = [];
  stream.subscribe((value) => values.push(value));
  return values;
}

it('a subscription holder ends what it replaces and stays usable', () => {
  const [a, b, c] = [new Subject<void>(), new Subject<void>(), new Subject<void>()];
  const holder = new RxSubscriptionContext();
  holder.add(a.subscribe());
  holder.addMany([b.subscribe()]);
  holder.set(c.subscribe());
  expect([a.observed, b.observed, c.observed]).toEqual([false, false, true]);
  // A completed subscription is still held but closed, and closed ones don't count as active.
  c.complete();
  expect(holder.isActive()).toBe(false);
  holder.push(a.subscribe(), b.subscribe());
  expect(holder.isActive()).toBe(true);
  holder.clear();
  expect([a.observed, b.observed, holder.isActive()]).toEqual([false, false, false]);
});

it('a pivot stream outlives its sources and keeps their failures apart', () => {
  const pivot = new PivotObservable<number>();
  const [values, failures] = [collect(pivot.onNext), collect(pivot.onError)];
  const first = new Subject<number>();
  pivot.setSource(first);
  first.next(1);
  // This source emits 2 and fails while it is still being subscribed to, so the pivot must already
  // know it as the current source in order to end it.
  pivot.setSource(
    concat(
      of(2),
      throwError(() => 'broken'),
    ),
  );
  expect([first.observed, pivot.hasActiveSource()]).toEqual([false, false]);
  const last = new Subject<number>();
  pivot.setSource(last);
  last.next(3);
  pivot.clearSource();
  last.next(4);
  expect([values, failures]).toEqual([[1, 2, 3], ['broken']]);
});

describe('a duplex layer', () => {
  it('sends through its own operation, then its link, and is done when they are', async () => {
    const [layer, link] = [new RxDuplex<string>(), new RxDuplex<string>()];
    const log: string[] = [];
    layer.onWillTransmit.subscribe((value) => log.push(`will ${value}`));
    layer.onDidTransmit.subscribe((value) => log.push(`did ${value}`));
    layer.bind(async (value) => log.push(`own ${value}`));
    link.bind(async (value) => log.push(`link ${value}`));
    layer.pipe(link);
    await layer.transmit('a');
    expect(log).toEqual(['will a', 'own a', 'link a', 'did a']);
    link.bind(() => Promise.reject('cut off'));
    await expect(layer.transmit('b')).rejects.toBe('cut off');
    // The layer's own operation had run before the link failed, and 'did b' is missing because
    // that notice comes only after the link succeeds.
    expect(log.at(-1)).toBe('own b');
  });

  it('receives what its link receives, and misses no reply to a request', async () => {
    const [layer, link] = [new RxDuplex<string>(), new RxDuplex<string>()];
    const device = new Subject<string>();
    // The reply comes during the transmission itself and a Subject doesn't repeat it, so it
    // arrives only if the listener is subscribed before sending.
    link.bind((value) => device.next(`reply to ${value}`), device);
    layer.pipe(link);
    expect(await firstValueFrom(layer.requestForStream('a', layer.getResponseStream()))).toBe('reply to a');
  });
});

it('splits and collects lists', () => {
  expect(collect(of('ab', 'c').pipe(splitMap((text) => text.split(''))))).toEqual(['a', 'b', 'c']);
  // The last 4 is dropped: the source completes before a value passes the test, and an unfinished
  // list isn't emitted.
  expect(collect(from([1, 2, 0, 3, 0, 4]).pipe(bufferUntil((value) => value === 0)))).toEqual([
    [1, 2, 0],
    [3, 0],
  ]);
});
