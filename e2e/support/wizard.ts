/*
 * Presses buttons by whole name and checkboxes by part of it, inside one locator.
 */
import { Locator } from '@playwright/test';

export const tap = (within: Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true }).click();

export const tick = (within: Locator, name: string) => within.getByRole('checkbox', { name }).click();
