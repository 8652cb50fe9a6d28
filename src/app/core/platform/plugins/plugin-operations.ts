import type { AsyncGuard } from '../../util/async';

type Operation = (...args: unknown[]) => Promise<unknown>;

/** On a platform without the plugin every one of its operations fails with "unimplemented". */
export function lackOperations(plugin: object, names: readonly string[]): void {
  const lacking: Operation = () => Promise.reject(new Error('unimplemented'));
  for (const name of names) Object.defineProperty(plugin, name, { value: lacking, writable: true, configurable: true });
}

/** A guard offers its plugin's operations under their own names: one at a time, arguments and outcome unchanged. */
export function guardOperations(guard: object, names: readonly string[]): void {
  for (const name of names) {
    const value = function (this: AsyncGuard & { source: Record<string, Operation> }, ...args: unknown[]) {
      return this.run(() => this.source[name](...args));
    };
    Object.defineProperty(guard, name, { value, writable: true, configurable: true });
  }
}
