const EARTH_RADIUS = 6371

/** Returns the distance in kilometres between two points, which are given in degrees. */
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
