import { toRaw } from 'vue'

/** Keys by which rows without an id keep their fields on the screen when rows before them go. */
export function useRowKeys() {
  const keys = new WeakMap<object, number>()
  let last = 0
  return (row: object) => {
    const plain = toRaw(row)
    if (!keys.has(plain)) keys.set(plain, ++last)
    return keys.get(plain)
  }
}
