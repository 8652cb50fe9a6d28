/** Whether a value can be the id of a stored record: 0, -1 and null stand for "none". */
export const isPositiveInteger = (value: unknown): value is number => Number.isInteger(value) && (value as number) > 0;
