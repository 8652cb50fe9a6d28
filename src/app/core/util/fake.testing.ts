/** As much of a service as a test needs. The compiler holds each member against the real one. */
export function fake<T>(members: Partial<T>): T {
  return members as T;
}
