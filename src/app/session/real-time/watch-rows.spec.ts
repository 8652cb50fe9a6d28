/*
 * Runs `watchRows` in an empty component against a hand-made `HardbRealTime` that records which
 * ids are opened and closed.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { HardbRealTime } from './hardb-real-time';
import { watchRows } from './watch-rows';

it('asks for the changes of each row once and lets go of rows that leave', async () => {
  const open = new Set<unknown>();
  const calls: string[] = [];
  const subscriptionOf = (id: unknown) => ({
    open() {
      calls.push(`open ${id}`);
      open.add(id);
      return this;
    },
    close: () => open.delete(id),
  });
  const realTime = { forModelName: () => ({ forId: subscriptionOf }) };
  TestBed.configureTestingModule({ providers: [{ provide: HardbRealTime, useValue: realTime }] });

  const rows = signal([{ id: 1 }, { id: 2 }]);
  @Component({ template: '' })
  class Holder {
    constructor() {
      watchRows('IotSwitch', rows);
    }
  }
  const fixture = TestBed.createComponent(Holder);
  // Polls, because the rows are followed from a timer that an effect sets.
  await vi.waitFor(() => expect([...open]).toEqual([1, 2]));
  rows.set([{ id: 2 }, { id: 3 }]);
  await vi.waitFor(() => expect([...open]).toEqual([2, 3]));
  // Row 2 stays through the change and is not opened a second time.
  expect(calls).toEqual(['open 1', 'open 2', 'open 3']);
  fixture.destroy();
  // Destruction closes the remaining rows at once, without the timer.
  expect(open.size).toBe(0);
});
