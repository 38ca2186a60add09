import { path } from '@/kit/requests/path'
import { isBlank, type Id } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'

/** A contact person and an address. Country, state and city are codes, not names. */
export interface Contact {
  contact_person: string | null
  country: string | null
  state: string | null
  city: string | null
  address_1: string | null
  address_2: string | null
  pincode: string | null
}

export interface Customer extends Contact {
  name: string | null
  email: string | null
  mobile: string | null
  ucc_name: string | null
  /** The segment. */
  customer_type: string | null
  division_id: Id | null
  employee_id: Id | null
  /** The name of a sub-division. */
  subdivision: string | null
}

export const CUSTOMER = 'Customer'
export const KINDS = [CUSTOMER, 'Vendor']

/** Returns the page that lists the parties of a kind. */
export const customersPath = (kind: string) =>
  kind === CUSTOMER ? '/customer' : path`/customer?kind=${kind}`

const CONTACT = [
  'contact_person',
  'country',
  'state',
  'city',
  'address_1',
  'address_2',
  'pincode',
] as const satisfies (keyof Contact)[]
const GENERAL = ['name', 'email', 'mobile', ...CONTACT] as const satisfies (keyof Customer)[]
/** The fields with the sales data of a customer. */
const SALES = [
  'ucc_name',
  'division_id',
  'employee_id',
  'customer_type',
  'subdivision',
] as const satisfies (keyof Customer)[]

/** Returns the given fields of a record. Missing ones are null. */
const pick = <Stored extends object, Field extends keyof Stored>(
  record: Partial<Stored>,
  fields: readonly Field[],
) => Object.fromEntries(fields.map((field) => [field, record[field] ?? null])) as Pick<Stored, Field>

export const toCustomer = (record: Partial<Customer> = {}): Customer =>
  pick<Customer, keyof Customer>(record, [...GENERAL, ...SALES])

type BillingEntry = { [Field in keyof Contact as `billing_${Field}`]: Contact[Field] }

export type StoredCustomer = Partial<Customer> & { billing_details?: Partial<BillingEntry>[] | null }

/** Returns the contact for bills from the first billing entry. Without one, all fields are null. */
export function toBilling(entries?: readonly Partial<BillingEntry>[] | null): Contact {
  const entry = entries?.[0] ?? {}
  return Object.fromEntries(
    CONTACT.map((field) => [field, entry[`billing_${field}`] ?? null]),
  ) as unknown as Contact
}

const billingEntry = (contact: Contact) =>
  Object.fromEntries(CONTACT.map((field) => [`billing_${field}`, contact[field]]))

/** Whether the tenant enters sales data for new customers. Only one tenant does. */
export const keepsSalesFields = (domain: string) => domain.toLowerCase() === 'pellix'

interface Origin {
  /** The kind of party, such as "Vendor". */
  type: string
  entity: string
  user: string
  withSales: boolean
}

export function newCustomerBody(customer: Customer, { type, entity, user, withSales }: Origin) {
  const general = pick(customer, GENERAL)
  return withSales
    ? { ...general, entity, active: true, ...pick(customer, SALES), created_by: user, type }
    : { ...general, entity_id: entity, active: true, created_by: user, type }
}

/**
 * Returns the request body for an edited customer. Its entity and its kind are not sent and stay the same.
 */
export const changedCustomerBody = (customer: Customer, billing: Contact, user: string) => ({
  ...pick(customer, ['customer_type', 'division_id', 'employee_id', 'subdivision', 'ucc_name']),
  ...pick(customer, GENERAL),
  active: true,
  billing_details: [billingEntry(billing)],
  updated_by: user,
})

export interface ListedCustomer {
  id: Id
  name: string
  email: string | null
  city: string | null
  state: string | null
  mobile: string | null
}

/** Identifies a customer of a workbook, which contains no ids. Customers can share a name. */
export const customerKey = ({ name, email }: { name: string; email?: unknown }) =>
  `${name}\n${comparable(email)}`

export const hasEmail = ({ email }: ListedCustomer) => !isBlank(email?.trim())
