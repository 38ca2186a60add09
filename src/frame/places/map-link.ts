import { isTouch } from '@/kit/look/touch'

interface Place {
  latitude?: number | string | null
  longitude?: number | string | null
  address?: string | null
}

/**
 * Returns a link that opens a place in the maps app of a phone: at its position if there is one, otherwise by
 * its address. Returns undefined on other devices, and on iPhones, which do not know such links.
 */
export function mapLink({ latitude, longitude, address }: Place): string | undefined {
  if (!isTouch() || /iPhone|iPad|iPod|Macintosh/.test(navigator.userAgent)) return undefined
  if (Number(latitude) && Number(longitude)) {
    const position = `${Number(latitude)},${Number(longitude)}`
    return `geo:${position}?q=${position}`
  }
  return address?.trim() ? `geo:0,0?q=${encodeURIComponent(address.trim())}` : undefined
}
