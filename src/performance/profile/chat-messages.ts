import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { rowsOrNone } from '@/kit/requests/list-of'
import { isSameMoment, now } from '@/kit/values/dates'
import { sameValues, type Id } from '@/kit/values/ids'

export interface StoredMessage {
  id: Id
  description: string
  raised_by: Id
  raised_date: string
}

/** Whether two messages are the same. They are compared by what they say, because the server sends no ids. */
export const isSameMessage = (one: Omit<StoredMessage, 'id'>, other: Omit<StoredMessage, 'id'>) =>
  sameValues(one, other, 'description', 'raised_by') && isSameMoment(one.raised_date, other.raised_date)

/** Loads the messages between two employees, oldest first. */
export async function readMessages(raised_to: Id, raised_by: Id) {
  const params = { raised_to, raised_by, entity_id: session.text('ENTITY_ID') }
  return rowsOrNone<StoredMessage>($tenant.get('employee_discussion_raisedBy_raisedTo', { params }))
}

/** Returns a function that sends a message with the current time. Retries never send it twice. */
export function newMessage(description: string, raised_to: Id, raised_by: Id) {
  const message = { description, raised_date: now(), raised_to, raised_by, entity: session.text('ENTITY_ID') }
  const create = createOnce({
    find: async (sent: typeof message) =>
      (await readMessages(raised_to, raised_by)).filter((stored) => isSameMessage(stored, sent)),
    // No one sends the same message twice within a second.
    known: () => [],
    create: async (employee_discussion): Promise<StoredMessage> => {
      const { data } = await $tenant.post('employee_discussion', { employee_discussion })
      return { ...employee_discussion, ...data.data }
    },
  })
  return () => create(message)
}
