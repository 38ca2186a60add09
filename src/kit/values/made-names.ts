/** Returns a code made from a name: "Spare parts (old)" becomes "SPARE_PARTS_OLD". */
export const GetCodeForName = (name: string) =>
  name
    .toUpperCase()
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, '_')
    .replace(/^_|_$/g, '')

/** Returns a name that ends with the current date and time. For uploaded files and the keys of new rows. */
export function global_getNowTime(prefix = 'item_img', now = new Date()): string {
  const date = [now.getFullYear(), now.getMonth() + 1, now.getDate()]
  const time = [now.getHours(), now.getMinutes(), now.getSeconds(), now.getMilliseconds()]
  return [prefix, ...date, ...time].join('_')
}
