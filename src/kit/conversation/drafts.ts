import { computed, reactive } from 'vue'
import { askBeforeLeaving, leaveIfSaved } from '../forms/leaving'
import { formErrors } from '../messages/toast'
import { logFailure } from '../requests/log'
import { reasonOf } from '../requests/save-failure'
import type { Compose, Person } from './message'

/** Keeps a draft for each person. Sending empties the field; if that fails, the text comes back. */
export function useDrafts(person: () => Person | null, compose: Compose) {
  const drafts = reactive(new Map<string, string>())
  const draftTo = (to: Person | null) => drafts.get(String(to?.id)) ?? ''
  const content = computed({
    get: () => draftTo(person()),
    set: (typed) => drafts.set(String(person()?.id), typed),
  })

  let underWay = 0
  askBeforeLeaving(() => underWay > 0 || [...drafts.values()].some(Boolean))

  /**
   * Messages that may have been saved although sending them failed. Sending the same text to the same person
   * again retries the same message.
   */
  const mayBeSaved = new Map<string, ReturnType<Compose>>()
  const { tell, takeBack } = formErrors()

  async function send() {
    const to = person()
    const draft = { content: content.value }
    if (!to || !draft.content) return
    content.value = ''
    takeBack()
    const key = JSON.stringify([to.id, draft.content])
    const store = mayBeSaved.get(key) ?? compose(draft, to.id)
    mayBeSaved.delete(key)
    underWay++
    try {
      await store()
    } catch (error) {
      logFailure('Message', error)
      mayBeSaved.set(key, store)
      const typedSince = draftTo(to)
      drafts.set(String(to.id), typedSince ? `${draft.content} ${typedSince}` : draft.content)
      tell(`The message to ${to.name} was not sent. ${reasonOf(error)}`)
    } finally {
      underWay--
      leaveIfSaved()
    }
  }

  return { content, send }
}
