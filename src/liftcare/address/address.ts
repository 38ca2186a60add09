/** Where customers and buildings are, in the order in which it is written; their area stands between the two parts. */
export const STREET = { plotno: '', streetsector: '', landmark: '' }
export const PLACE = {
  country: null as string | null,
  country_name: null as string | null,
  state: null as string | null,
  state_name: null as string | null,
  city: null as string | null,
  city_name: null as string | null,
  pincode: '',
}

export type Address = typeof STREET & typeof PLACE

/** Any part of it is the address to whoever is told that somebody else has changed it as well. */
export const ADDRESS_NAMED = Object.fromEntries(
  Object.keys({ ...STREET, ...PLACE }).map((field) => [field, 'the address']),
) as Record<keyof Address, string>
