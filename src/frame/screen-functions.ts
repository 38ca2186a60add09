/** Small functions that many screens share and that belong to none of the modules beside this one. */

/** Tells the log which read failed; the screen goes on with what it has. */
export const error_handle = (label: string) => console.error(`Error: ${label}`)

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

/** Minutes and seconds of a duration in milliseconds, "05:09"; whole hours are the caller's. */
export function withPadding(duration: number): string {
  const seconds = Math.floor(Math.abs(duration) / 1000)
  return [Math.floor(seconds / 60) % 60, seconds % 60].map((part) => String(part).padStart(2, '0')).join(':')
}

const EARTH_RADIUS = 6371

/** Kilometres between two points that are given in degrees. */
export function calcCrow(
  latitude1: number | string,
  longitude1: number | string,
  latitude2: number | string,
  longitude2: number | string,
): number {
  const [lat1, lon1, lat2, lon2] = [latitude1, longitude1, latitude2, longitude2].map(
    (degrees) => (Number.parseFloat(String(degrees)) * Math.PI) / 180,
  ) as [number, number, number, number]
  const a =
    Math.sin((lat2 - lat1) / 2) ** 2 + Math.sin((lon2 - lon1) / 2) ** 2 * Math.cos(lat1) * Math.cos(lat2)
  return EARTH_RADIUS * 2 * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a))
}
