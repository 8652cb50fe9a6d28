import { openOverlays } from './open-overlays';

/**
 * Ionic hides the pages from screen readers behind an overlay, and gives them back when the only open one starts to
 * leave. Of two that leave together neither is the only one, and the pages would stay hidden.
 */
export function releasePagesAfterLastOverlay(): void {
  // The overlay that tells of its end is taken out of the document right afterwards.
  document.addEventListener('didDismiss', () =>
    queueMicrotask(() => {
      if (openOverlays().length) return;
      document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
      document.body.classList.remove('backdrop-no-scroll');
    }),
  );
}
