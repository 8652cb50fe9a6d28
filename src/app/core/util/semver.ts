function partsOf(version: unknown): number[] | undefined {
  return /\d+(\.\d+)*/
    .exec(String(version ?? ''))?.[0]
    .split('.')
    .map(Number);
}

/** The first version in the text as "major.minor.patch", with the further numbers that some devices add; or nothing. */
export function parseSemanticVersion(text: unknown): string {
  const parts = partsOf(text);
  return parts ? [...parts, 0, 0].slice(0, Math.max(parts.length, 3)).join('.') : '';
}

/** Below, at or above 0 as `a` is older, the same or newer than `b`; no number when one of them is no version. */
function compare(a: unknown, b: unknown): number {
  const [left, right] = [partsOf(a), partsOf(b)];
  if (!left || !right) return NaN;
  const differences = Array.from(
    { length: Math.max(left.length, right.length) },
    (_, i) => (left[i] ?? 0) - (right[i] ?? 0),
  );
  return differences.find((difference) => difference !== 0) ?? 0;
}

/**
 * Compares versions of any number of parts. Against something that is no version every answer is false.
 * The flag that some callers pass has no effect.
 */
export const Semver = {
  lt: (a: unknown, b: unknown, _flag?: boolean): boolean => compare(a, b) < 0,
  gt: (a: unknown, b: unknown, _flag?: boolean): boolean => compare(a, b) > 0,
  gte: (a: unknown, b: unknown, _flag?: boolean): boolean => compare(a, b) >= 0,
};

/** Compares the version that is current at the time of the question. */
export class SemverContext {
  constructor(private readonly current: () => unknown) {}

  lt(version: unknown): boolean {
    return compare(this.current(), version) < 0;
  }

  lte(version: unknown): boolean {
    return compare(this.current(), version) <= 0;
  }
}
