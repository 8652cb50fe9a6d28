const covering = ':is(ion-action-sheet, ion-alert, ion-loading, ion-modal, ion-popover):not(.overlay-hidden)';

/** What covers the pages, the topmost last. One that fades out takes no more taps and doesn't count. */
export function openOverlays(): HTMLIonModalElement[] {
  const overlays = [...document.querySelectorAll<HTMLIonModalElement>(covering)];
  return overlays.filter((overlay) => overlay.style.pointerEvents !== 'none');
}
