type Answering = Pick<HTMLIonModalElement, 'onWillDismiss' | 'onDidDismiss'>;

/** Ionic tells the answer only to those who listen already, and a quick person closes an overlay before `present()` ends. */
export function keepAnswer<Overlay extends Answering>(overlay: Overlay): Overlay {
  const [closing, closed] = [overlay.onWillDismiss(), overlay.onDidDismiss()];
  return Object.assign(overlay, { onWillDismiss: () => closing, onDidDismiss: () => closed });
}
