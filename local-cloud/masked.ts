/** A copy for a log, in which the members with the name of a secret are unreadable. */
export function masked(value: unknown, secret = /password|confirmation|token|authCode|codeChallenge/i): unknown {
  if (Array.isArray(value)) return value.map((each) => masked(each, secret));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, each]) => [name, secret.test(name) ? '***' : masked(each, secret)]),
  );
}
