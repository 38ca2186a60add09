import axios from 'axios'
import { logFailure } from '@/kit/requests/log'
import { global_push_toast } from '@/kit/messages/toast'
import { mapsKey, mapsOrigin } from '@/settings'

interface Answer {
  error_message?: string
  results: { formatted_address: string }[]
}

/** The street address of a position; none when the maps service does not know or answer. */
export async function addressOfPosition(
  latitude: number | string,
  longitude: number | string,
  /** What the service says against it. */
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
