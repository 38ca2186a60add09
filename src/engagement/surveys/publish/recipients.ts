import { $tenant } from '@/frame/requests/http'
import { placeCoder } from '@/frame/places/place-codes'
import { session } from '@/frame/session/session'
import { emailRule } from '@/kit/fields/email'
import { createOnce } from '@/kit/requests/create-once'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { columnsLeftOut, readFirstSheet, SheetError } from '@/kit/values/sheets'
import { sameValues, type Id } from '@/kit/values/ids'
import type { Audience } from '../survey'
import { isKnownColumn, sheetCustomers, withPlaceCodes, type NamedCustomer } from './sheet-customers'

/**
 * Saves the customers or vendors in a workbook. Returns them by outcome: saved, saved without a usable email
 * address, already existing, or failed. `leftOut` is a message about columns that are not saved.
 */
export async function uploadCustomers(file: File, survey: Id, type: Audience) {
  const sheet = await readFirstSheet(file)
  if (!sheet.names.includes('name')) throw new SheetError('The workbook needs a column "Name".')
  const entity = session.text('ENTITY_ID')
  const known = await Promise.all(
    [true, false].map((active) =>
      rowsOrNone<NamedCustomer>(
        $tenant.get('getCustomerbyType', { params: { active, entity_id: entity, type } }),
      ),
    ),
  )
  const { fresh, existing, nameless } = sheetCustomers(sheet, known.flat())
  const common = { active: true, entity, created_by: session.text('USER_ID'), surveys_id: survey, type }
  const codesOf = placeCoder()
  const customers = await Promise.all(fresh.map((customer) => withPlaceCodes(customer, codesOf)))
  const { done, failed } = await sendAll(customers, (customer) =>
    $tenant.post('customer', { customer: { ...customer, ...common } }),
  )
  const written = done.map(({ item }) => item)
  return {
    written,
    unreachable: written.filter(({ email }) => !isReachable(email)),
    existing,
    nameless,
    failed: failed.map(({ item }) => item),
    leftOut: columnsLeftOut(sheet, isKnownColumn),
  }
}

const isReachable = (email: unknown) => Boolean(email) && emailRule(String(email)) === true

interface Person {
  name: string
  email: string
  survey_id: Id
}

const askOnce = () =>
  createOnce({
    async find(sent: Person) {
      const params = { survey_id: sent.survey_id, entity_id: session.text('ENTITY_ID') }
      const asked = listOf<Person & { id: Id }>(await $tenant.get('survey_campaign/bySurvey', { params }))
      return asked.filter((person) => sameValues(person, sent, 'name', 'email'))
    },
    async create(survey_customer_upload) {
      await $tenant.post('survey_customer_uploads', { survey_customer_upload })
      // The response contains no id. The email address serves as one: a new address means a new person.
      return { id: survey_customer_upload.email }
    },
  })

/** Returns a function that sends a survey to one person. A retry does not send the email again. */
export function personAsker() {
  let ask = askOnce()
  return async (name: string, email: string, survey: Id, flag: Audience) => {
    await ask({ name, email, survey_id: survey })
    await $tenant.put(path`surveys/${survey}`, { survey: { flag } })
    ask = askOnce()
  }
}
