/*
 * Checks when `RowChoice` writes to a device's row and when it saves. Fake timers replace the
 * waiting, and `dim` builds a row, a save function that records, and the choice under test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { IotSwitch } from '../../cloud/models/iot-switch';
import { RowChoice } from './row-choice';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function dim(row: Partial<IotSwitch>) {
  const held: unknown[] = [];
  // Notes what the row holds at the moment of saving, which the arguments of the call can't tell.
  const save = vi.fn(async () => void held.push(row.brightness));
  return { row, held, save, level: new RowChoice('brightness', () => row as IotSwitch, save) };
}

it('shows every value in the row and saves the last one once, after the hand has left', async () => {
  const { row, save, level } = dim({ brightness: 10, connected: true });
  level.choose(40);
  level.choose(60);
  expect(row.brightness).toBe(60);
  // However long the hand rests, nothing may be saved before `letGo`.
  await vi.advanceTimersByTimeAsync(1000);
  expect(save).not.toHaveBeenCalled();
  level.letGo();
  await vi.advanceTimersByTimeAsync(50);
  // Letting go again after 50 ms must not bring a second save.
  level.letGo();
  await vi.advanceTimersByTimeAsync(100);
  expect(save.mock.calls).toEqual([[60]]);
});

it('saves the choice, not what a late reply wrote over it', async () => {
  const { row, save, level } = dim({ brightness: 10, connected: true });
  level.choose(60);
  row.brightness = 10;
  expect(level.value).toBe(60);
  level.letGo();
  await vi.advanceTimersByTimeAsync(100);
  expect(save.mock.calls).toEqual([[60]]);
});

it('gives the row its former value before saving, which is what a refused change falls back to', async () => {
  const { row, held, level } = dim({ brightness: 20, connected: true });
  level.choose(40);
  row.brightness = 10; // by somebody else
  level.choose(60);
  level.letGo();
  await vi.advanceTimersByTimeAsync(100);
  // The row began at 20, but 10 came in during the drag, so 10 is the value to fall back to.
  expect(held).toEqual([10]);
});

it('drops a choice for a device that has gone offline', async () => {
  const { row, save, level } = dim({ brightness: 10, connected: true });
  level.choose(60);
  row.connected = false;
  level.letGo();
  await vi.advanceTimersByTimeAsync(100);
  expect(save).not.toHaveBeenCalled();
  // Both the row and the choice must be back at 10, with no trace of the 60.
  expect([row.brightness, level.value]).toEqual([10, 10]);
});
