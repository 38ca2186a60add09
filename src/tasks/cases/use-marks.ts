import { useAnswers } from '@/kit/answers/use-answers'
import { answerHosts } from '../answers/answer-hosts'
import type { CaseTaskRow } from './case-rows'

/** Marks tasks of a case as done. Whoever marks one with a form answers it first, or it stays open. */
export function useMarks() {
  const sheet = useAnswers<CaseTaskRow>(answerHosts.caseCard)

  async function mark(row: CaseTaskRow, isMarked: boolean) {
    row.isMarked = isMarked
    if (isMarked && (await sheet.openformdetails(row)) === null) row.isMarked = false
  }

  return { sheet, mark }
}
