import '../../../src/main';
import { getLoggerForName } from '../../../src/app/core/util/logging';

const linesPerTask = 1000;

/** The whole app, and a way to make it log much at once: as in a storm of messages, one task after another. */
function logBurst(lines: number, next = 1): void {
  const logger = getLoggerForName('Burst');
  const end = Math.min(next + linesPerTask, lines + 1);
  for (let id = next; id < end; id++) logger.info(`line ${id};`, { id, power: 'ON', name: 'Light' });
  if (end <= lines) setTimeout(() => logBurst(lines, end));
}
Object.assign(globalThis, { logBurst });
