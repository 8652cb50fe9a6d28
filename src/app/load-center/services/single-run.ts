import { Observable, Subject, Subscription } from 'rxjs';
import { getLoggerForName } from '../../core/util/logging';

const logger = getLoggerForName('LoadCenterManagerService');

/** A long process of which one run is live at a time. A run goes on when nobody listens any more. */
export class SingleRun<Event> {
  private live?: { events: Subject<Event>; run: Subscription };

  constructor(private readonly name: string) {}

  /** Ends the run before with the error "overwritten". Whoever subscribes at once misses nothing. */
  start(load: () => Promise<Observable<Event>>): Observable<Event> {
    const previous = this.live;
    const [events, run] = [new Subject<Event>(), new Subscription()];
    this.live = { events, run };
    if (previous && !previous.run.closed) {
      logger.warn(`overwriting previous ${this.name} process!`);
      previous.run.unsubscribe();
      previous.events.error('overwritten');
    }
    events.subscribe({ error: () => run.unsubscribe(), complete: () => run.unsubscribe() });
    load().then(
      (process) => run.closed || run.add(process.subscribe(events)),
      (error) => events.error(error),
    );
    return events.asObservable();
  }
}
