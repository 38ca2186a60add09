import { useAnswers } from '@/kit/answers/use-answers'
import { answerHosts } from '../answers/answer-hosts'
import type { CaseTaskRow } from './case-rows'

/** Marks tasks of a case as done. A task with a form stays open if the user cancels the form. */
export function useMarks() {
  const sheet = useAnswers<CaseTaskRow>(answerHosts.caseCard)

  async function mark(row: CaseTaskRow, isMarked: boolean) {
    row.isMarked = isMarked
    if (isMarked && (await sheet.openformdetails(row)) === null) row.isMarked = false
  }

  return { sheet, mark }
}
