import axios from 'axios'
import { logFailure } from '@/kit/requests/log'
import { global_push_toast } from '@/kit/messages/toast'
import { mapsKey, mapsOrigin } from '@/settings'

interface Answer {
  error_message?: string
  results: { formatted_address: string }[]
}

/** Returns the street address of a position, or undefined if the maps service does not provide one. */
export async function addressOfPosition(
  latitude: number | string,
  longitude: number | string,
  /** Receives the error message of the service. */
  refused: (message: string) => void = (message) => global_push_toast('error', message),
): Promise<string | undefined> {
  const params = { latlng: `${latitude},${longitude}`, key: mapsKey }
  try {
    const { data } = await axios.get<Answer>(`${mapsOrigin}/maps/api/geocode/json`, {
      params,
      timeout: 10_000,
    })
    if (!data.error_message) return data.results[0]?.formatted_address
    refused(data.error_message)
  } catch (error) {
    logFailure('Address of a position', error)
  }
}
