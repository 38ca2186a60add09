import { $tenant } from '@/frame/requests/http'
import { selectFilled } from '@/kit/dialogs/focus'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { latestOnly } from '@/kit/requests/latest-only'
import { reasonOf } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import type { Customer, ListedCustomer } from '../customers/customer'
import type { VisitPlan } from './visit'

const addressOf = ({ address_1, address_2 }: Partial<Customer>) =>
  [address_1, address_2].filter(Boolean).join(', ')

/**
 * Loads the contact person and the address of a customer and fills in the form. Fields that the user has
 * edited in the meantime stay, and so does a location that does not come from the previous customer. Planned
 * and logged visits hold the person's name in different fields. If the customer cannot be loaded, its row in
 * the list still names the company, but no person.
 */
export function useCustomerContact(
  form: () => Partial<VisitPlan>,
  personField: 'name' | 'contact_person',
  customers: { readonly rows: readonly ListedCustomer[] },
) {
  const latest = latestOnly()
  /** The address of the customer chosen before. Undefined until one is known. */
  let address: string | undefined
  function fillAddress(next: string) {
    const now = form()
    if (!now.location || now.location === address) now.location = next
    address = next
  }

  /** Loads the address of the customer that a saved visit has, so that choosing another one replaces it. */
  async function remember(customer: Id | null) {
    if (customer === null) return
    try {
      const { data } = await $tenant.get<{ data: Customer }>(path`customer/${customer}`)
      address ??= addressOf(data.data)
    } catch (error) {
      logFailure('Address of a customer', error)
    }
  }

  /** The form as it was when the user left the customer's field; null while a customer is being chosen. */
  let left: Partial<VisitPlan> | null = null

  async function read(customer: Id | null) {
    const before = left ?? { ...form() }
    left = null
    if (customer === null) {
      fillAddress('')
      return latest.drop()
    }
    function fill({ name, contact_person, mobile, email, address_1, address_2 }: Partial<Customer>) {
      fillAddress(addressOf({ address_1, address_2 }))
      const known: Partial<VisitPlan> = {
        company: name,
        [personField]: contact_person ?? '',
        mobile_no: mobile ?? '',
        email: email ?? '',
      }
      const now = form()
      const isUntouched = (field: string) => Reflect.get(now, field) === Reflect.get(before, field)
      const filled = Object.fromEntries(Object.entries(known).filter(([field]) => isUntouched(field)))
      Object.assign(now, filled)
      void selectFilled([...Object.values(filled), address])
    }
    try {
      const answer = await latest($tenant.get(path`customer/${customer}`))
      if (answer) fill(answer.data.data)
    } catch (error) {
      const row = customers.rows.find(({ id }) => sameId(id, customer))
      if (row) fill(row)
      logFailure('Contact of a customer', error)
      global_push_toast('error', `The contact of this customer could not be loaded. ${reasonOf(error)}`)
    }
  }

  return {
    read,
    remember,
    isReading: () => latest.waiting,
    /** Call this when the user enters the customer's field or has added a customer. */
    enter: () => void (left = null),
    /**
     * Call this when the user leaves the customer's field. If the customer is only found later, the entries
     * that the user has made since then stay.
     */
    leave: () => void (left = { ...form() }),
  }
}
