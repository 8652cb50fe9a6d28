const word = /\p{Lu}+(?!\p{Ll})|\p{Lu}?\p{Ll}+|\p{Lo}+|\p{N}+/gu;

/** "wi-fi bridge" becomes "Wi Fi Bridge": words without accents and punctuation, each with a capital. */
export function startCase(text: string): string {
  const plain = text.normalize('NFD').replace(/[\u0300-\u036f'’]/g, '');
  return (plain.match(word) ?? []).map((part) => part[0].toUpperCase() + part.slice(1)).join(' ');
}
