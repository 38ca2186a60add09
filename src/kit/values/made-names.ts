/** A code made from the name of a record: "Spare parts (old)" gives "SPARE_PARTS_OLD". */
export const GetCodeForName = (name: string) =>
  name
    .toUpperCase()
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, '_')
    .replace(/^_|_$/g, '')

/** A text that names a moment down to its milliseconds: the name of an uploaded file, the key of a new row. */
export function global_getNowTime(prefix = 'item_img', now = new Date()): string {
  const date = [now.getFullYear(), now.getMonth() + 1, now.getDate()]
  const time = [now.getHours(), now.getMinutes(), now.getSeconds(), now.getMilliseconds()]
  return [prefix, ...date, ...time].join('_')
}
