/*
 * Checks when a reordered list shows its new order and when it falls back, with a commit whose
 * failure the test triggers by hand.
 */
import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { reorderList } from './commit-reorder-event';

/**
 * Swaps the first two items, as if one had been dragged past the other: [1, 2, 3] becomes [2, 1,
 * 3].
 */
const swap = { detail: { complete: ([a, b, ...rest]: unknown[]) => [b, a, ...rest] } };

it('shows a dragged list at once and takes it back when it could not be saved', async () => {
  const list = signal([1, 2, 3]);
  // Assigned once the commit is called, which has to happen before `reorderList` first yields, as
  // `fail` is used without waiting.
  let fail!: (error: unknown) => void;
  const failing = reorderList(swap, list, () => new Promise((_, reject) => (fail = reject)));
  expect(list()).toEqual([2, 1, 3]);
  fail('offline');
  await failing;
  expect(list()).toEqual([1, 2, 3]);
});

it('leaves a newer order alone when an older one ends late', async () => {
  const list = signal([1, 2, 3]);
  let fail!: (error: unknown) => void;
  const older = reorderList(swap, list, () => new Promise((_, reject) => (fail = reject)));
  list.set([3, 2, 1]);
  fail('offline');
  await older;
  expect(list()).toEqual([3, 2, 1]);
});
