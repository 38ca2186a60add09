/**
 * The address fields of customers and buildings, in the order in which they are sent. The area comes between
 * the two parts.
 */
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

/** Makes the message about conflicting changes call every address field "the address". */
export const ADDRESS_NAMED = Object.fromEntries(
  Object.keys({ ...STREET, ...PLACE }).map((field) => [field, 'the address']),
) as Record<keyof Address, string>
