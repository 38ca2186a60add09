import { toRaw } from 'vue'

/** Returns keys for rows without an id, so that the fields of a row stay when an earlier row is removed. */
export function useRowKeys() {
  const keys = new WeakMap<object, number>()
  let last = 0
  return (row: object) => {
    const plain = toRaw(row)
    if (!keys.has(plain)) keys.set(plain, ++last)
    return keys.get(plain)
  }
}
