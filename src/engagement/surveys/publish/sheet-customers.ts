import type { placeCoder } from '@/frame/places/place-codes'
import type { FirstSheet, SheetRow, SheetValue } from '@/kit/values/sheets'
import { isBlank } from '@/kit/values/ids'

/** The fields of a customer with their columns in the workbook. */
const READ = {
  name: 'name',
  contact_person: 'contactperson',
  country: 'country',
  address_1: 'address1',
  address_2: 'address2',
}
const TEXTS = { mobile: 'mobile', state: 'state', city: 'city', pincode: 'pincode' }
const BILLING = {
  billing_contact_person: 'billingcontactperson',
  billing_country: 'billingcountry',
  billing_state: 'billingstate',
  billing_city: 'billingcity',
  billing_address_1: 'billingaddressline1',
  billing_address_2: 'billingaddressline2',
  billing_pincode: 'billingpincode',
}

const asRead = (cell: SheetRow['cells'][string] | undefined) => (isBlank(cell) ? null : cell)
const asText = (cell: SheetRow['cells'][string] | undefined) => (isBlank(cell) ? null : String(cell))

const pick = <Field extends string>(
  fields: Record<Field, string>,
  { cells }: SheetRow,
  read: typeof asRead,
) =>
  Object.fromEntries(
    Object.entries<string>(fields).map(([field, column]) => [field, read(cells[column])]),
  ) as Record<Field, SheetValue>

const customerOf = (row: SheetRow) => ({
  ...pick(READ, row, asRead),
  ...pick(TEXTS, row, asText),
  name: String(row.cells.name).trim(),
  email: asRead(row.cells.email),
  billing_details: [pick(BILLING, row, asRead)],
})

export type SheetCustomer = ReturnType<typeof customerOf>

/** Returns the customer with codes in place of the names of countries, states and cities. */
export async function withPlaceCodes(
  { billing_details, ...customer }: SheetCustomer,
  codesOf: ReturnType<typeof placeCoder>,
) {
  const [billing] = billing_details
  const [country, state, city] = await codesOf(customer.country, customer.state, customer.city)
  const [billing_country, billing_state, billing_city] = await codesOf(
    billing!.billing_country,
    billing!.billing_state,
    billing!.billing_city,
  )
  return {
    ...customer,
    country,
    state,
    city,
    billing_details: [{ ...billing, billing_country, billing_state, billing_city }],
  }
}

/**
 * Returns the new customers in a workbook, each name once, the names that already exist, and the number of
 * rows without a name.
 */
export function sheetCustomers({ rows }: Pick<FirstSheet, 'rows'>, known: readonly string[]) {
  const names = new Set(known)
  const named = rows.filter(({ cells }) => String(cells.name ?? '').trim())
  const fresh: SheetCustomer[] = []
  const existing: string[] = []
  for (const customer of named.map(customerOf)) {
    if (names.has(customer.name)) existing.push(customer.name)
    else fresh.push(customer)
    names.add(customer.name)
  }
  return { fresh, existing, nameless: rows.length - named.length }
}
