/*
 * Runs the discovery against a fake hub on fake timers and checks the reported steps, the final
 * error and the calls that reach the hub. Each test calls discover(), sets a refusal on the fakes
 * where it needs one, and then moves the clock.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { getErrorCode } from '../../core/util/errors';
import { runHubBreakerDiscovery } from './hub-breaker-discovery';

const found = [{ id: 'a' }] as ResidentialBreaker[];
const inProgress = { error: { code: 'BSM_DISCOVERY_IN_PROGRESS' } };

function discover() {
  const hub = {
    start: vi.fn(async () => {}),
    ping: vi.fn(async () => {}),
    stop: vi.fn(async () => found),
    store: vi.fn((breakers: ResidentialBreaker[]) => breakers),
  };
  const ending = new AbortController();
  const seen = { steps: [] as string[], error: undefined as unknown };
  // Ten seconds give a maximum of 15000 ms: 10 * 1000 plus one ping interval of 5000.
  runHubBreakerDiscovery(hub, 10, ending.signal).subscribe({
    next: ({ state, progress, max }) => seen.steps.push(`${state} ${progress}/${max}`),
    error: (error) => (seen.error = error),
  });
  return { hub, ending, seen };
}

describe('a breaker discovery on the hub', () => {
  // The fake clock also drives Date.now(), so the elapsed times come out as exact multiples of
  // 5000.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('pings every five seconds, then stops the hub and stores its list', async () => {
    const { hub, seen } = discover();
    await vi.runAllTimersAsync();
    expect(seen.steps).toEqual([
      'STARTED 0/15000',
      ...[0, 5000, 10000, 15000].map((ms) => `ACTIVE ${ms}/15000`),
      ...['STOPPED', 'LOADING_BREAKERS', 'COMPLETED'].map((state) => `${state} 15000/15000`),
    ]);
    expect(hub.store).toHaveBeenCalledExactlyOnceWith(found);
  });

  it.each([
    ['start', 'as the body over Bluetooth', inProgress, 'COMPLETED'],
    ['start', 'as the text of an HTTP failure', { status: 409, error: JSON.stringify(inProgress) }, 'COMPLETED'],
    ['start', 'for another reason', { error: { code: 'BSM_TIMEOUT' } }, 'ERROR'],
    ['stop', 'once', inProgress, 'COMPLETED'],
  ] as const)('with a %s refused %s', async (step, _, refusal, end) => {
    const { hub, seen } = discover();
    // A refusal can still be set after discover(), since hub.start is first called after a 50 ms
    // sleep on the fake clock. Just one call is refused, so a second stop gets the normal list.
    hub[step].mockRejectedValueOnce(refusal);
    await vi.runAllTimersAsync();
    expect(seen.steps.at(-1)).toContain(end);
  });

  it('ends with the first ping that fails', async () => {
    const { hub, seen } = discover();
    hub.ping.mockRejectedValueOnce({ status: 0 });
    await vi.runAllTimersAsync();
    expect(getErrorCode(seen.error)).toBe('API_PING_FAILURE');
    expect(hub.stop).not.toHaveBeenCalled();
  });

  it('sends and stores nothing once it is overwritten', async () => {
    const { hub, ending, seen } = discover();
    // The first ping falls at 5050 ms and the second would fall at 10050, so an abort at 6000
    // lands in the sleep between them.
    await vi.advanceTimersByTimeAsync(6000);
    ending.abort('overwritten');
    await vi.runAllTimersAsync();
    expect(seen.error).toBe('overwritten');
    expect([hub.ping, hub.stop, hub.store].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 0]);
  });
});
