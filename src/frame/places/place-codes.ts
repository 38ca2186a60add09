import axios from 'axios'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { isBlank } from '@/kit/values/ids'
import { findNamed } from '@/kit/values/named'
import { sameText } from '@/kit/values/same-text'
import { countryList } from '@/settings'
import { getSaarcCountries, PLACES_ADDRESS, type Place } from './places'

/** Without a response, the names are used after this many milliseconds. */
const PATIENCE = 10_000

/** Loads the countries or, with parameters, the states of a country or the cities of a state. */
async function readPlaces(params?: object): Promise<readonly Place[]> {
  try {
    return params
      ? listOf<Place>(await axios.get(PLACES_ADDRESS, { params, timeout: PATIENCE }))
      : listOf<Place>(await axios.get(countryList, { timeout: PATIENCE }), '')
  } catch (error) {
    logFailure('List of places', error)
    return params ? [] : getSaarcCountries()
  }
}

/**
 * Returns a function that replaces the names of a country, a state and a city with their codes. Names that are
 * in no list stay as they are. Each list is loaded only once.
 */
export function placeCoder() {
  const lists = new Map<string, ReturnType<typeof readPlaces>>()

  async function codeOf(place: unknown, params?: Record<string, unknown>) {
    if ([place, ...Object.values(params ?? {})].some(isBlank)) return place
    const key = JSON.stringify(params ?? {})
    const list = lists.get(key) ?? readPlaces(params)
    lists.set(key, list)
    const places = await list
    const exact = places.find(({ name, code }) => sameText(name, place) || sameText(code, place))
    return (exact ?? findNamed(places, place))?.code ?? place
  }

  return async (country: unknown, state: unknown, city: unknown) => {
    const country_code = await codeOf(country)
    const state_code = await codeOf(state, { flag: 'state', country_code })
    return [country_code, state_code, await codeOf(city, { flag: 'city', country_code, state_code })] as const
  }
}
