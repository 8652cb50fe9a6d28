/*
 * Tests the queue, guard and retry helpers on a fake clock, so delays pass only when a test
 * advances it. The usual order is to start the work, attach a catch, move the clock and then await
 * the outcome. The catch comes first because a rejection that occurs while the clock moves would
 * otherwise count as unhandled.
 */
import { of, share, Subject } from 'rxjs';
import { AsyncGuard, AsyncQueue, mapAsync, sleep } from './async';
import { RetryLoop, retryLoopObservable, RetryLoopState, RetryLoopStateMachine } from './retry';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * Rejects the first calls with a numbered failure and then resolves. The mock records a call
 * before running its body, so the first call already sees a length of 1; failing(2) gives 'failure
 * 1', 'failure 2', 'done'.
 */
function failing(times: number) {
  const action = vi.fn(async () => {
    if (action.mock.calls.length <= times) throw `failure ${action.mock.calls.length}`;
    return 'done';
  });
  return action;
}

describe('mapAsync', () => {
  it('takes one item after another and stops at the first failure', async () => {
    const started: number[] = [];
    const run = mapAsync(new Set([1, 2, 3]), async (item) => {
      started.push(item);
      await sleep(10);
      if (item === 2) throw 'no';
    });
    const failure = run.catch((error) => error);
    await vi.advanceTimersByTimeAsync(5);
    // At 5 ms the first item is still asleep, so a second entry here would mean that items
    // overlap.
    expect(started).toEqual([1]);
    await vi.advanceTimersByTimeAsync(100);
    expect(await failure).toBe('no');
    // Item 2 starts at 10 ms and fails at 20 ms, which leaves item 3 unstarted however far the
    // clock goes.
    expect(started).toEqual([1, 2]);
    expect(await mapAsync(null, () => 1)).toEqual([]);
  });
});

describe('AsyncQueue', () => {
  it('runs jobs in order, whatever became of the former one', async () => {
    const queue = new AsyncQueue();
    const log: string[] = [];
    const job =
      (name: string, ms: number, fails = false) =>
      () =>
        sleep(ms).then(() => (fails ? Promise.reject(name) : log.push(name)));
    // Job b needs 1 ms and a needs 30, so b would be logged first if they ran side by side.
    const failed = queue.add(job('a', 30, true)).catch((error) => log.push(`${error} failed`));
    const last = queue.add(job('b', 1));
    await vi.advanceTimersByTimeAsync(50);
    await Promise.all([failed, last]);
    expect(log).toEqual(['a failed', 'b']);
  });

  it('fails a job that takes too long and goes on', async () => {
    const queue = new AsyncQueue({ baseTimeout: 100 });
    // This promise never settles. The time limit ends only the queue's waiting for it, which is
    // enough to let the next job start.
    const stuck = queue.add(() => new Promise(() => undefined)).catch((error) => error);
    const next = queue.add(() => 'next');
    await vi.advanceTimersByTimeAsync(100);
    expect([await stuck, await next]).toEqual([AsyncQueue.ERR_TIMEOUT, 'next']);
  });

  it('fails what is unfinished when it is restarted, and starts none of it', async () => {
    const queue = new AsyncQueue();
    const pending = vi.fn();
    const jobs = [queue.add(() => new Promise(() => undefined)), queue.add(pending)];
    // Restarting happens before the queue's first promise callback has run, so even the first job
    // finds the queue destroyed and is not started.
    const next = AsyncQueue.restart(queue);
    // The third job is added after the queue was destroyed; add then calls destroy again, so it
    // fails like the others instead of staying pending.
    const outcomes = Promise.all([...jobs, queue.add(pending)].map((job) => job.catch((error) => error)));
    expect(await outcomes).toEqual(Array(3).fill(AsyncQueue.ERR_DESTROYED));
    expect(pending).not.toHaveBeenCalled();
    expect(await next.add(() => 'new')).toBe('new');
  });
});

describe('AsyncGuard', () => {
  it('gives results through its operators and failures unchanged', async () => {
    const guard = new AsyncGuard([share()]);
    expect(await guard.run(async () => 5)).toBe(5);
    expect(await guard.run(async () => undefined)).toBeUndefined();
    const failure = { code: 7 };
    await expect(guard.run(() => Promise.reject(failure))).rejects.toBe(failure);
  });

  it('makes a stream on subscription and gives the mock while mocked', () => {
    const guard = new AsyncGuard();
    const make = vi.fn(() => new Subject<string>());
    // The choice between mock and real stream is made at each subscription, so this one stream can
    // give both.
    const stream = guard.stream(make, { mockValue: of('mock') });
    expect(make).not.toHaveBeenCalled();
    const seen: string[] = [];
    guard.setMocked(true);
    stream.subscribe((value) => seen.push(value));
    guard.setMocked(false);
    stream.subscribe((value) => seen.push(value));
    // The mocked subscription did not call make, so the first result belongs to the second
    // subscriber.
    make.mock.results[0].value.next('real');
    expect(seen).toEqual(['mock', 'real']);
  });
});

describe('retry loops', () => {
  // Columns are the limit, the failing calls, the calls expected and the outcome. A limit of 0
  // still makes one call, and a run that gives up reports its last failure.
  it.each([
    [1, 0, 1, 'done'],
    [1, 5, 1, 'failure 1'],
    [0, 5, 1, 'failure 1'],
    [3, 2, 3, 'done'],
    [3, 5, 3, 'failure 3'],
  ])('with at most %i calls of which %i fail, makes %i and gives %s', async (max, failures, calls, expected) => {
    const action = failing(failures);
    class Service {
      readonly action = action;

      @RetryLoop({ max, delay: 100 })
      load(): Promise<string> {
        // Works only if the decorator calls the method with the instance as its this.
        return this.action();
      }
    }
    const result = new Service().load().catch((error) => error);
    // Delays lie between calls, so three calls need two of them, 200 ms.
    await vi.advanceTimersByTimeAsync((calls - 1) * 100);
    expect(await result).toBe(expected);
    expect(action).toHaveBeenCalledTimes(calls);
  });

  it('stops when nobody listens any more', async () => {
    const action = failing(9);
    const loop = retryLoopObservable(action, { max: 9, delay: 100 }).subscribe();
    // Calls fall at 0 and 100 ms; the third would be due at 200, after the unsubscribe.
    await vi.advanceTimersByTimeAsync(150);
    loop.unsubscribe();
    await vi.advanceTimersByTimeAsync(1000);
    expect(action).toHaveBeenCalledTimes(2);
  });

  it('shows how a run stands', async () => {
    // Both runs share one action. The first uses up calls 1 and 2, which fail, so the second run
    // succeeds at once with call 3.
    const machine = new RetryLoopStateMachine(failing(2), { max: 2, delay: 100 });
    const first = machine.run().catch((error) => error);
    expect(machine.state).toBe(RetryLoopState.ACTIVE);
    await vi.advanceTimersByTimeAsync(100);
    expect(await first).toBe('failure 2');
    expect([machine.state, machine.processError]).toEqual([RetryLoopState.ERROR, 'failure 2']);
    expect(await machine.run()).toBe('done');
    expect([machine.state, machine.processError]).toEqual([RetryLoopState.SUCCESS, undefined]);
  });

  it('makes no further call once it is cancelled during the delay', async () => {
    const action = vi.fn(() => Promise.reject('failure'));
    const machine = new RetryLoopStateMachine(action, { max: 3, delay: 100 });
    const run = machine.run().catch((error) => error);
    // Lies between the first call and the second one due at 100 ms, so the cancel meets the loop
    // while it waits.
    await vi.advanceTimersByTimeAsync(50);
    await machine.cancel();
    expect(await run).toBe(RetryLoopStateMachine.ERR_CANCELLED);
    await vi.advanceTimersByTimeAsync(1000);
    expect(action).toHaveBeenCalledTimes(1);
  });

  it('can be cancelled and started anew, and a late answer of the old run changes nothing', async () => {
    // Collects the resolver of each call, so the test decides when an answer arrives.
    const answers: ((value: string) => void)[] = [];
    const action = vi.fn(() => new Promise<string>((resolve) => answers.push(resolve)));
    const machine = new RetryLoopStateMachine(action, { max: 3, delay: 100 });
    const old = machine.run().catch((error) => error);
    // Lets pending promise callbacks run, so the old run has made its call and owns the first
    // resolver.
    await vi.advanceTimersByTimeAsync(0);
    void machine.cancel();
    expect([machine.isCancelled(), machine.isActive()]).toEqual([true, false]);
    machine.reset();
    expect([machine.isCancelled(), machine.state]).toEqual([false, RetryLoopState.IDLE]);
    void machine.run();
    answers[0]('late');
    await vi.advanceTimersByTimeAsync(0);
    expect(await old).toBe(RetryLoopStateMachine.ERR_CANCELLED);
    // The new run's own call is still unanswered; any other state would come from the old run's
    // answer.
    expect(machine.state).toBe(RetryLoopState.ACTIVE);
  });
});
