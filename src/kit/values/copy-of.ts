/** Returns a deep copy, which later typing does not change. Files and dates are kept: they never change. */
export function copyOf<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(copyOf) as Value
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, copyOf(part)])) as Value
}

export const isRecord = (value: unknown): value is object =>
  value instanceof Object && Object.getPrototypeOf(value) === Object.prototype
