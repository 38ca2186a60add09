/** A postal address. Country, state and city are codes, not names. */
export interface Address {
  country: string | null
  state: string | null
  city: string | null
  street1: string | null
  street2: string | null
  zipcode: string | null
}

const FIELDS = ['country', 'state', 'city', 'street1', 'street2', 'zipcode'] as const

/** Returns the address from the fields of a record that begin with `prefix`, such as "b_city". */
export const toAddress = (record: Record<string, unknown>, prefix = '') =>
  Object.fromEntries(FIELDS.map((field) => [field, record[prefix + field] ?? null])) as unknown as Address

/** Returns the fields of all addresses, each with its prefix. They are ordered by field, not by address. */
export const addressBody = (addresses: Record<string, Address>) =>
  Object.fromEntries(
    FIELDS.flatMap((field) =>
      Object.entries(addresses).map(([prefix, address]) => [prefix + field, address[field]]),
    ),
  )
