/** jsdom has no layout, so the observers that Ionic's components create watch nothing. */
class EmptyObserver {
  observe(): void {}
  unobserve(): void {}
  disconnect(): void {}
}

Object.assign(globalThis, { IntersectionObserver: EmptyObserver, ResizeObserver: EmptyObserver });
