/** What a controller creates: an overlay that is answered at once. */
export function answeredOverlay(answer: { role?: string; data?: unknown } = {}) {
  const tell = async () => answer;
  return { present: async () => undefined, dismiss: async () => true, onWillDismiss: tell, onDidDismiss: tell };
}
