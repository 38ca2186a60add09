import { calcCrow } from '@/frame/places/distance'

export interface Place {
  latitude: string | number | null
  longitude: string | number | null
}

/** How far from a place a device can be and still count as being there, in kilometres. */
const NEAR = 0.1

export const isKnown = ({ latitude, longitude }: Place) => Boolean(latitude && longitude)

export const isWithinSite = (device: { latitude: number; longitude: number }, place: Place): boolean =>
  calcCrow(device.latitude, device.longitude, Number(place.latitude), Number(place.longitude)) <= NEAR
