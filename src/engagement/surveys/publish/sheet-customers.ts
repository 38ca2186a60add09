import type { placeCoder } from '@/frame/places/place-codes'
import { customerKey } from '../../customers/customer'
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

/** The names of the address columns in the customer form. */
const ADDRESS_LINES = ['addressline1', 'addressline2']

const KNOWN = new Set(['email', ...[READ, TEXTS, BILLING].flatMap(Object.values), ...ADDRESS_LINES])
export const isKnownColumn = (name: string) => KNOWN.has(name)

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
  address_1: asRead(row.cells.address1 ?? row.cells.addressline1),
  address_2: asRead(row.cells.address2 ?? row.cells.addressline2),
  ...pick(TEXTS, row, asText),
  name: String(row.cells.name).trim(),
  email: String(row.cells.email ?? '').trim() || null,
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

export interface NamedCustomer {
  name: string
  email?: SheetValue
}

/**
 * Returns the new customers in a workbook, those that already exist, and the number of rows without a name.
 * Customers can share a name, such as branches of a bank, so their email has to be the same as well. For rows
 * without an email, a saved customer with that name is enough.
 */
export function sheetCustomers({ rows }: Pick<FirstSheet, 'rows'>, known: readonly NamedCustomer[]) {
  const names = new Set(known.map(({ name }) => name))
  const keys = new Set(known.map(customerKey))
  const named = rows.filter(({ cells }) => String(cells.name ?? '').trim())
  const fresh: SheetCustomer[] = []
  const existing: SheetCustomer[] = []
  for (const customer of named.map(customerOf)) {
    const isKnown = keys.has(customerKey(customer)) || (isBlank(customer.email) && names.has(customer.name))
    if (isKnown) existing.push(customer)
    else fresh.push(customer)
    keys.add(customerKey(customer))
  }
  return { fresh, existing, nameless: rows.length - named.length }
}
