import { $tenant } from '@/frame/http'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { latestOnly } from '@/kit/requests/requests'
import { reasonOf } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'

export interface CustomerContact {
  company: string
  person: string
  mobile_no: string
  email: string
}

/** Reads whom to meet at a customer, and hands it to the form that has chosen the customer. */
export function useCustomerContact(fill: (contact: CustomerContact) => void) {
  const latest = latestOnly()

  async function read(customer: Id | null) {
    if (customer === null) return latest.drop()
    try {
      const answer = await latest($tenant.get(path`customer/${customer}`))
      if (!answer) return
      const { name, contact_person, mobile, email } = answer.data.data
      fill({ company: name, person: contact_person ?? '', mobile_no: mobile ?? '', email: email ?? '' })
    } catch (error) {
      logFailure('Contact of a customer', error)
      global_push_toast('error', `The contact of this customer could not be read. ${reasonOf(error)}`)
    }
  }

  return { read, isReading: () => latest.waiting }
}
