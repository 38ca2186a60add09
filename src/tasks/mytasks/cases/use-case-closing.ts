import { ref } from 'vue'
import { useAnswers } from '@/kit/answers/use-answers'
import { useEvidence } from '@/kit/answers/use-evidence'
import { answerHosts } from '../../answers/answer-hosts'
import { global_push_toast } from '@/kit/messages/toast'
import type { CaseItem } from '../items/work-lists'
import { closeCaseTask, nameOfCaseTask } from './close-case-task'

interface Events {
  begins?(): unknown
  ended(): unknown
  /** Called if someone else has already closed the task, so that lists are outdated. */
  gone?(): unknown
  /** Called if closing failed. The user has been told and can try again. */
  failed?(): unknown
}

/** Lets the user close a task of a case, in the pane or on its card. */
export function useCaseClosing(host: 'casePane' | 'caseCard', { begins, ended, gone, failed }: Events) {
  const sheet = useAnswers<CaseItem>(answerHosts[host])
  const evidence = useEvidence<CaseItem>(nameOfCaseTask)
  const overlay_load = ref(false)

  async function openformdetails(item: CaseItem) {
    if (overlay_load.value) return
    const answers = await sheet.openformdetails(item)
    if (!answers) return
    overlay_load.value = true
    await evidence.allRead()
    const isClosed = await closeCaseTask(item, answers.length ? answers : item.completed_form_data, {
      begins,
      gone,
      ended() {
        // Different cases have tasks with the same name.
        const particulars = item.case_particulars_name ? ` of ${item.case_particulars_name}` : ''
        global_push_toast('success', `${nameOfCaseTask(item)}${particulars} was completed.`)
        ended()
      },
    })
    overlay_load.value = false
    if (!isClosed) failed?.()
  }

  return { sheet, evidence, overlay_load, openformdetails }
}
