const openOverlay = ':is(ion-action-sheet, ion-alert, ion-loading, ion-modal, ion-popover):not(.overlay-hidden)';

/**
 * Ionic hides the pages from screen readers behind an overlay, and gives them back when the only open one starts to
 * leave. Of two that leave together neither is the only one, and the pages would stay hidden.
 */
export function releasePagesAfterLastOverlay(): void {
  // The overlay that tells of its end is taken out of the document right afterwards.
  document.addEventListener('didDismiss', () =>
    queueMicrotask(() => {
      if (document.querySelector(openOverlay)) return;
      document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
      document.body.classList.remove('backdrop-no-scroll');
    }),
  );
}
