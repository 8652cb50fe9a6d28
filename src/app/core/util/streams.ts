import { concatMap, Observable, Subject, Subscription } from 'rxjs';

/** A stream whose source can be changed while listeners stay subscribed. */
export class PivotObservable<T> {
  private readonly values = new Subject<T>();
  private readonly failures = new Subject<unknown>();
  private source?: Subscription;

  /** Every value of the current source. Outlives the end and the failure of a source. */
  readonly onNext: Observable<T> = this.values.asObservable();
  readonly onError: Observable<unknown> = this.failures.asObservable();

  setSource(stream: Observable<T>): void {
    this.clearSource();
    const source = new Subscription();
    this.source = source;
    source.add(
      stream.subscribe({
        next: (value) => this.values.next(value),
        error: (error) => {
          source.unsubscribe();
          this.failures.next(error);
        },
        complete: () => source.unsubscribe(),
      }),
    );
  }

  hasActiveSource(): boolean {
    return this.source?.closed === false;
  }

  clearSource(): void {
    this.source?.unsubscribe();
  }

  asObservable(): Observable<T> {
    return this.onNext;
  }

  destroy(): void {
    this.clearSource();
    this.values.complete();
    this.failures.complete();
  }
}

/** One layer of a two-way connection: it sends through its own operation or through the link below it. */
export class RxDuplex<Sent = unknown, Received = Sent> {
  private readonly announced = new Subject<Sent>();
  private readonly sent = new Subject<Sent>();
  private send?: (value: Sent) => unknown;
  private link?: RxDuplex<Sent, Received>;

  readonly receiver = new PivotObservable<Received>();
  readonly onWillTransmit: Observable<Sent> = this.announced.asObservable();
  readonly onDidTransmit: Observable<Sent> = this.sent.asObservable();

  bind(transmit?: ((value: Sent) => unknown) | null, received?: Observable<Received> | null): void {
    this.send = transmit ?? undefined;
    if (received) this.setReceiverSource(received);
  }

  /** Ends when the value has gone out, and fails when it could not. */
  async transmit(value: Sent): Promise<void> {
    const link = this.link; // a link that comes meanwhile must not get the value
    this.announced.next(value);
    await this.send?.(value);
    await link?.transmit(value);
    this.sent.next(value);
  }

  getResponseStream(): Observable<Received> {
    return this.receiver.onNext;
  }

  /** Listens for responses first and transmits then, so that no reply is missed. */
  requestForStream<R>(value: Sent, responses: Observable<R>): Observable<R> {
    return new Observable<R>((subscriber) => {
      subscriber.add(responses.subscribe(subscriber));
      this.transmit(value).catch((error) => subscriber.error(error));
    });
  }

  setReceiverSource(stream: Observable<Received>): void {
    this.receiver.setSource(stream);
  }

  /** Sends and receives over the link from now on, in place of any earlier one. */
  pipe(link: RxDuplex<Sent, Received>): void {
    this.link = link;
    this.setReceiverSource(link.getResponseStream());
  }

  destroy(): void {
    this.receiver.destroy();
    this.announced.complete();
    this.sent.complete();
  }
}

/** Emits the elements of the list that the function makes of each value, one by one. */
export function splitMap<T, R>(fn: (value: T) => Iterable<R>) {
  return (source: Observable<T>): Observable<R> => source.pipe(concatMap((value) => [...fn(value)]));
}

/** Collects values up to and including the first that passes the test, emits them as a list and begins anew. */
export function bufferUntil<T>(test: (value: T) => boolean) {
  return (source: Observable<T>): Observable<T[]> =>
    new Observable((subscriber) => {
      let collected: T[] = [];
      return source.subscribe({
        next: (value) => {
          collected.push(value);
          if (!test(value)) return;
          const complete = collected;
          collected = [];
          subscriber.next(complete);
        },
        error: (error) => subscriber.error(error),
        complete: () => subscriber.complete(),
      });
    });
}
