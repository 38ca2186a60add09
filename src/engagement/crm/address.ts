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

/** The members of a record's addresses by their prefixes: field by field, those of all addresses side by side. */
export const addressBody = (addresses: Record<string, Address>) =>
  Object.fromEntries(
    FIELDS.flatMap((field) =>
      Object.entries(addresses).map(([prefix, address]) => [prefix + field, address[field]]),
    ),
  )
