type Id = string | number;

/** A new list: the items of the listed ids in that order, then the others by rising id. */
export function sortItemsById<T extends { id?: Id | null }>(items: readonly T[], ids?: readonly Id[] | null): T[] {
  const places = new Map((ids ?? []).map((id, place) => [String(id), place]));
  const placeOf = (item: T) => places.get(String(item.id)) ?? Infinity;
  return [...items].sort((a, b) => {
    const [placeA, placeB] = [placeOf(a), placeOf(b)];
    return placeA === placeB ? compareIds(a.id, b.id) : placeA - placeB;
  });
}

function compareIds(a?: Id | null, b?: Id | null): number {
  const difference = Number(a) - Number(b);
  return Number.isNaN(difference) ? String(a).localeCompare(String(b)) : difference;
}

/** Appends the item unless the list has it. */
export function insertUnique<T>(list: T[], item: T): void {
  if (!list.includes(item)) list.push(item);
}
