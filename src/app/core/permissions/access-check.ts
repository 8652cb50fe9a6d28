import { PermissionStatus, StateTable } from '../platform/plugins/diagnostics';
import { codedError, getErrorCode, throwTaggedError } from '../util/errors';
import { sanitizeEnumValue } from '../util/values';

/** A requirement: the code of its lack, and a test that fails or gives something falsy when it is lacking. */
export type AccessStep<Code extends string> = readonly [code: Code, test: () => unknown];

/** Fails with the code of the first requirement that is not met. */
export async function assertAccess(steps: readonly AccessStep<string>[]): Promise<true> {
  for (const [code, test] of steps) {
    try {
      if (!(await test())) throw codedError(code);
    } catch (error) {
      throwTaggedError(error, code);
    }
  }
  return true;
}

/** The code of what is lacking first. Never fails. */
export async function nextAccessError<Code extends string>(
  codes: Readonly<Record<string, Code> & Record<'NONE' | 'UNKNOWN', Code>>,
  access: () => Promise<unknown>,
): Promise<Code> {
  try {
    await access();
    return codes.NONE;
  } catch (error) {
    return sanitizeEnumValue<Readonly<Record<string, Code>>, Code>(codes, getErrorCode(error), codes.UNKNOWN);
  }
}

/** The first of the names under which the plugin's table has this value. */
export function parseState<T extends string>(names: readonly T[], table: StateTable, raw: unknown, unknown: T): T {
  return names.find((name) => name in table && table[name] === raw) ?? unknown;
}

const permissionStatuses = [
  PermissionStatus.GRANTED,
  PermissionStatus.DENIED,
  PermissionStatus.DENIED_ONCE,
  PermissionStatus.NOT_REQUESTED,
  PermissionStatus.DENIED_ALWAYS,
  PermissionStatus.RESTRICTED,
  PermissionStatus.GRANTED_WHEN_IN_USE,
];

export function parsePermissionStatus(table: StateTable, raw: unknown): PermissionStatus {
  return parseState(permissionStatuses, table, raw, PermissionStatus.UNKNOWN);
}

export function isGranted(status: PermissionStatus): boolean {
  return status === PermissionStatus.GRANTED || status === PermissionStatus.GRANTED_WHEN_IN_USE;
}
