import { registerStockIcons } from './app/ui/icons/stock-icons';

/** jsdom has no layout, so the observers that Ionic's components create watch nothing. */
class EmptyObserver {
  observe(): void {}
  unobserve(): void {}
  disconnect(): void {}
}

Object.assign(globalThis, { IntersectionObserver: EmptyObserver, ResizeObserver: EmptyObserver });

registerStockIcons();

// For the slowest machine.
vi.setConfig({ testTimeout: 30_000, hookTimeout: 30_000 });

// Spec files share their modules, and one that is still being fetched when its file ends is broken for all that follow.
afterAll(() => vi.dynamicImportSettled());
