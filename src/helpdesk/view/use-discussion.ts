/*
 * Keeps the conversation of one ticket in step with the server. The record list holds the
 * messages; marking them as read and sending new ones both write to the server first and then read
 * that list again, so the screen shows what is stored. The ticket is passed as a function and read
 * at the time of use.
 */
import { $tenant } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import type { Draft } from '@/kit/conversation/message'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { NotListedError } from '@/kit/lists/not-listed'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { isNotFound } from '@/kit/requests/rejections'
import { sendAll } from '@/kit/requests/send-all'
import { now } from '@/kit/values/dates'
import { sameValues, matchingRows, type Id } from '@/kit/values/ids'
import type { ReadTicket } from '../tickets/ticket'
import { unread, type Message } from './conversations'

const ADDRESS = 'ticket_discussion'

/** Loads the messages of a ticket, marks them as read and sends new ones. */
export function useDiscussion(ticket: () => ReadTicket) {
  const user = session.text('USER_ID')
  const entity = session.text('ENTITY_ID')
  const params = () => ({ ticket_no: ticket().tkt_id, entity_id: entity })
  const fitting = () => ({ ticket_no: ticket().tkt_id })
  // The type is written out because `instead` refers to `discussion` within its own initializer,
  // which TypeScript cannot infer.
  const discussion: ListedRows<Message> = useRecordList<Message>(ADDRESS, {
    params,
    fitting,
    // A "not found" answer to the first load, while `count` is still undefined, becomes the notice
    // that messages are not available. Other errors, and any error after a successful load, are
    // passed on unchanged.
    instead(error) {
      // Once messages have been loaded, the conversation stays open.
      const isOffered = discussion.count !== undefined
      throw isOffered || !isNotFound(error) ? error : new NotListedError('Messages are not available here.')
    },
  })

  /** Marks the messages of an author as read. If that fails, they stay unread until the next attempt. */
  async function updateToread(writer: Id) {
    // Each request sends the whole list of readers, so the user is appended to the known ones: [4]
    // becomes [4, 7] for user 7, and null becomes [7].
    const { done, failed } = await sendAll(unread(discussion.rows, user, writer), ({ id, read_by }) =>
      $tenant.put(path`ticket_discussion/${id}`, {
        ticket_discussion: { read_by: [...(read_by || []), Number(user)] },
      }),
    )
    failed.forEach(({ error }) => logFailure('Message read', error))
    // Without a successful write nothing has changed, so the list is not read again.
    if (done.length) await discussion.readAgain()
  }

  function pushMessages(messageForum: Draft, to: Id) {
    const message = {
      description: messageForum.content,
      raised_by: user,
      // Messages sent before the ticket is assigned have no recipient yet.
      raised_to: ticket().assigned_to?.length ? [to] : [],
    }
    // Created once per message, outside the returned function, so that a repeated call tries the
    // same message again.
    const create = createOnce({
      find: async (sent: typeof message) =>
        matchingRows(listOf<Message>(await $tenant.get(ADDRESS, { params: params() })), fitting()).filter(
          (stored) => sameValues(stored, sent, 'description', 'raised_by', 'raised_to'),
        ),
      known: () => discussion.rows,
      create: async (sent) => {
        // The date is taken anew at each attempt, which is why `find` does not compare it.
        const ticket_discussion = { ...sent, raised_date: now(), ticket_no: ticket().tkt_id, entity }
        await $tenant.post(ADDRESS, { ticket_discussion })
      },
    })
    return async () => {
      await create(message)
      await discussion.readAgain()
    }
  }

  return { discussion, updateToread, pushMessages }
}
