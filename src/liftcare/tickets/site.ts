import { calcCrow } from '@/frame/places/distance'

export interface Place {
  latitude: string | number | null
  longitude: string | number | null
}

/** So far from its place, in kilometres, a device still counts as being there. */
const NEAR = 0.1

export const isKnown = ({ latitude, longitude }: Place) => Boolean(latitude && longitude)

export const isWithinSite = (device: { latitude: number; longitude: number }, place: Place): boolean =>
  calcCrow(device.latitude, device.longitude, Number(place.latitude), Number(place.longitude)) <= NEAR
