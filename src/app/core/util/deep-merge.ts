const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A copy of the record with the update laid over it. Records inside are merged in turn; lists are replaced. */
export function deepMerge<A extends object, B extends object>(record: A, update: B): A & B {
  const merged = { ...record } as Record<string, unknown>;
  for (const [key, value] of Object.entries(update)) {
    const former = merged[key];
    merged[key] = isRecord(value) && isRecord(former) ? deepMerge(former, value) : value;
  }
  return merged as A & B;
}
