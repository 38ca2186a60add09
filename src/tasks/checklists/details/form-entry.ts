import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { runChain } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { wasRejected } from '@/kit/requests/rejections'
import { sendEach } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import type { Work } from '../../plan/work'

/** Manages the entry of a task's form in the list of all forms. `besides` holds additional fields. */
export function formEntry({ checklist, task, subtask }: Work, besides: object) {
  const place = path`form_maintenance_get/${checklist}/${task}`
  const address = subtask === undefined ? `${place}/task_level` : `${place}${path`/${subtask}/subtask_level`}`
  const body = {
    checklist_id: checklist,
    checklist_tasks_id: task,
    ...(subtask !== undefined && { checklist_subtasks_id: subtask }),
    updated_by: session.text('USER_ID'),
    ...besides,
  }
  /** The id of the entry. Null if there is none, undefined until that is known. */
  let id: Id | null | undefined

  async function read() {
    id = (await rowsOrNone<{ id: Id }>($tenant.get(address)))[0]?.id ?? null
  }

  async function write(form_name: string) {
    if (id === undefined) await read()
    const form_maintenance = { form_name, ...body }
    if (id) return $tenant.patch(path`form_maintenance/${id}`, { form_maintenance })
    // The response may be lost after the server saved the entry, so the next attempt looks for it first.
    id = undefined
    return $tenant.post('form_maintenance', { form_maintenance })
  }

  let name = ''
  let last: Promise<unknown> = Promise.resolve()

  /** Saves the entry in the background. The user is told if that fails. */
  function store(form_name: string) {
    name = form_name
    last = last.then(() => runChain([{ failure: notEntered(form_name), run: () => write(name) }]))
  }

  return { read, write, store }
}

const notEntered = (form_name: string) => `"${form_name}" is not in the list of forms yet.`

/**
 * Enters the form that subtasks have taken over from their task, if it has one, in the background. If the user
 * may not change the list of forms, this is only logged.
 */
export function enterTakenForm(
  subtasks: readonly Work[],
  form_name: string | null | undefined,
  besides: object,
) {
  if (!form_name) return
  const entries = subtasks.map((subtask) => formEntry(subtask, besides))
  const enter = ({ write }: (typeof entries)[number]) =>
    write(form_name).catch((error: unknown) => {
      if (!wasRejected(error)) throw error
      logFailure('Entry of a form', error)
    })
  void runChain([{ failure: notEntered(form_name), run: () => sendEach(entries, enter) }])
}
