import { isAxiosError } from 'axios'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { lostResponses } from '@/kit/requests/lost-responses'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { now } from '@/kit/values/dates'
import { sameValues, type Id } from '@/kit/values/ids'
import { isCompleted, type Assignee } from '../surveys/landing/assignees'
import type { Audience, Frequency } from '../surveys/survey'
import { hasEmail, type ListedCustomer } from './customer'

/** A survey to be sent to customers or vendors. */
export interface SentSurvey {
  id: string
  type: Audience
  frequency: Frequency
}

/**
 * Returns functions that send a survey to customers and publish it. Each customer is saved as a recipient
 * before the email is sent. Retries do not save one twice.
 */
export function surveySender({ id, type, frequency }: SentSurvey) {
  const entity = session.text('ENTITY_ID')
  /** The customers who have the survey, and whether that is certain. */
  const asked = new Map<Id, boolean>()
  const lost = lostResponses<ListedCustomer>()

  async function writeDown(customer: ListedCustomer) {
    const { id: customer_id, email } = customer
    if (asked.has(customer_id)) return
    const subdomain = session.text('domain')
    const survey_campaign = {
      email,
      entity,
      survey_id: id,
      subdomain,
      type,
      assignment_type: frequency,
      customer_id,
    }
    await lost.expect(customer, customer, $tenant.post('survey_campaigns', { survey_campaign }))
    asked.set(customer_id, true)
  }

  async function readAsked() {
    const params = { survey_id: id, entity_id: entity }
    return rowsOrNone<Assignee>($tenant.get('survey_campaign/bySurvey', { params }))
  }

  /** Returns the customers who have already answered, or none if the survey can be answered again. */
  async function findAnswered(customers: readonly ListedCustomer[]) {
    if (frequency !== 'Once') return []
    const answered = (await readAsked()).filter(isCompleted)
    return customers.filter((customer) =>
      answered.some((person) => sameValues(person, customer, 'name', 'email')),
    )
  }

  /**
   * Finds the customers who have the survey, but have not answered yet. They only get another email. The list
   * contains no customer ids, so it may mean the same person without their customer record.
   */
  async function findWaiting(customers: readonly ListedCustomer[]) {
    const waiting = (await readAsked()).filter((person) => !isCompleted(person))
    for (const customer of customers)
      if (!asked.has(customer.id) && waiting.some((person) => sameValues(person, customer, 'name', 'email')))
        asked.set(customer.id, false)
  }

  async function findLost() {
    // Someone who has already answered was asked earlier.
    const isAsked = (person: Assignee, customer: ListedCustomer) =>
      !isCompleted(person) && sameValues(person, customer, 'email')
    for (const { item } of await lost.find(readAsked, isAsked)) asked.set(item.id, true)
  }

  const trigger = (customer: ListedCustomer) => {
    const entityName = session.text('entity_name')
    return $tenant.get(path`survey_trigger/${customer.email!}/${customer.id}/${id}/${entity}/${entityName}`)
  }

  async function mail(customer: ListedCustomer) {
    try {
      await trigger(customer)
    } catch (error) {
      const isUnsure = asked.get(customer.id) === false && isAxiosError(error) && error.response
      if (!isUnsure) throw error
      // The server only emails customers whose own record has the survey.
      asked.delete(customer.id)
      await writeDown(customer)
      await trigger(customer)
    }
    // If the customer is selected again later, they get the survey again.
    asked.delete(customer.id)
  }

  async function send(customers: readonly ListedCustomer[], tell: (progress: string) => void) {
    const count = (doing: string) => (ended: number, all: number) => tell(`${doing} ${ended} of ${all}`)
    await findLost()
    const reachable = customers.filter(hasEmail)
    await findWaiting(reachable).catch((error) => logFailure('Customers without an answer', error))
    await sendAll(reachable, writeDown, { progress: count('Preparing') })
    // If this fails, the customers in question count as missed. The next attempt looks them up first.
    await findLost().catch((error) => logFailure('Asked customers', error))
    const ready = customers.filter((customer) => asked.has(customer.id))
    const mailed = await sendAll(ready, mail, { progress: count('Sending') })
    const reached = new Set(mailed.done.map(({ item }) => item))
    return { reached: reached.size, missed: customers.filter((customer) => !reached.has(customer)) }
  }

  const publish = () =>
    $tenant.put(
      path`surveys/${id}`,
      { survey: { publish: true, frequency, flag: type, assigned_date: now() } },
      { params: { mail_flag: true } },
    )

  return { findAnswered, send, publish }
}
