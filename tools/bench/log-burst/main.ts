import '../../../src/main';
import { getLoggerForName } from '../../../src/app/core/util/logging';

/** The whole app, and a way to make it log much in one go. */
function logBurst(lines: number): void {
  const logger = getLoggerForName('Burst');
  for (let id = 1; id <= lines; id++) logger.info(`line ${id};`, { id, power: 'ON', name: 'Light' });
}

/** What the loop costs whoever takes its lines: making them, and the memory that holds them. */
function keepBurst(lines: number): unknown[] {
  const kept = [];
  for (let id = 1; id <= lines; id++) kept.push(`line ${id};`, { id, power: 'ON', name: 'Light' });
  return kept;
}

Object.assign(globalThis, { logBurst, keepBurst });
