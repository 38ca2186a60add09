/*
 * Deletes a case in two steps: `ask` puts the case into `question`, and `inactivate` then sends
 * the requests and reports the result in a toast.
 */
import { ref } from 'vue'
import type { ActivityQuestion } from '@/kit/dialogs/ActivityDialogs.vue'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { reasonOf } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'
import { expectFresh, inactivateCase, nameOfCase, type CaseInstance } from './case-records'

export const inactivationTexts = {
  title: 'CONFIRMATION',
  question: 'Do you want delete this?',
  confirm: 'DELETE',
  cancel: 'CANCEL',
}

/** Asks for confirmation and then deletes a case of the shown checklist. */
export function useCaseInactivation(checklist: () => Id, gone: () => unknown) {
  const question = ref<ActivityQuestion | null>(null)
  const ask = (instance: CaseInstance) =>
    (question.value = { change: 'inactivate', id: instance.id, name: nameOfCase(instance) })

  async function inactivate(id: ActivityQuestion['id'], name: string) {
    try {
      // The checklist is read at this moment, not at setup. If this check throws, the case is not
      // inactivated and the toast gives the reason.
      await expectFresh(id, checklist())
      await inactivateCase(id)
      global_push_toast('success', 'Deleted Successfully.')
    } catch (error) {
      logFailure('Case', error)
      global_push_toast('error', `${name} was not deleted. ${reasonOf(error)}`)
    }
    // Runs after a failure too, because the catch block does not rethrow.
    await gone()
  }
  return { question, ask, inactivate }
}
