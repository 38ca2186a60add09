/** A postal address; country, state and city are codes of the public lists. */
export interface Address {
  country: string | null
  state: string | null
  city: string | null
  street1: string | null
  street2: string | null
  zipcode: string | null
}

const FIELDS = ['country', 'state', 'city', 'street1', 'street2', 'zipcode'] as const

/** The address that a record keeps in fields with a prefix of their own, such as "b_city". */
export const toAddress = (record: Record<string, unknown>, prefix = '') =>
  Object.fromEntries(FIELDS.map((field) => [field, record[prefix + field] ?? null])) as unknown as Address

export const addressBody = (address: Address, prefix = '') =>
  Object.fromEntries(FIELDS.map((field) => [prefix + field, address[field]]))
