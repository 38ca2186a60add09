import axios from 'axios'
import type { Ref } from 'vue'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { listServiceOrigin } from '@/settings'

// Loads the states and cities of an address from the public list service.

export interface Place {
  code: string
  name: string
}

/** The part of a form that holds an address. */
export interface AddressTarget {
  country: string
  country_name: string
  state: string
  state_name: string
  city: string
  city_name: string
  state_list: Place[]
  city_list: Place[]
}

export const getSaarcCountries = () => [
  { name: 'India', dial_code: '+91', code: 'IN' },
  { name: 'Afghanistan', dial_code: '+93', code: 'AF' },
  { name: 'Bangladesh', dial_code: '+880', code: 'BD' },
  { name: 'Bhutan', dial_code: '+975', code: 'BT' },
  { name: 'Maldives', dial_code: '+960', code: 'MV' },
  { name: 'Nepal', dial_code: '+977', code: 'NP' },
  { name: 'Pakistan', dial_code: '+92', code: 'PK' },
  { name: 'Sri Lanka', dial_code: '+94', code: 'LK' },
]

/** Sets the country of an address and loads its states. */
export async function getStates(country: Place, target: AddressTarget, waiting: Ref<boolean>) {
  target.country = country.code
  target.country_name = country.name
  const states = await readPlaces({ flag: 'state', country_code: country.code }, waiting)
  // The user may have chosen a different country in the meantime.
  if (states && target.country === country.code) target.state_list = states
}

/** Sets the state of an address and loads its cities. */
export async function getCities(state: Place, target: AddressTarget, waiting: Ref<boolean>) {
  const { country } = target
  target.state = state.code
  target.state_name = state.name
  const cities = await readPlaces({ flag: 'city', country_code: country, state_code: state.code }, waiting)
  if (cities && target.country === country && target.state === state.code) target.city_list = cities
}

export function setCityName(city: Place, target: AddressTarget) {
  target.city = city.code
  target.city_name = city.name
}

/** The address that returns the states of a country, or the cities of a state. */
export const PLACES_ADDRESS = `${listServiceOrigin}/global/api/country/list`

/** Returns undefined if the request fails, so that the current list stays. */
async function readPlaces(
  params: Record<string, string>,
  waiting: Ref<boolean>,
): Promise<Place[] | undefined> {
  waiting.value = true
  try {
    return await rowsOrNone<Place>(axios.get(PLACES_ADDRESS, { params }))
  } catch (error) {
    logFailure('List of places', error)
  } finally {
    waiting.value = false
  }
}
