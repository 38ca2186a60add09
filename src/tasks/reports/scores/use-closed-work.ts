import { computed, reactive, ref } from 'vue'
import { useRecordList } from '@/frame/record-list'
import { session } from '@/frame/session'
import { useVisitState } from '@/kit/lists/visit-state'
import { today } from '@/kit/values/dates'
import { caseRow, taskRow, ticketRow, type ScoreRow } from './closed-work'
import { quarterOf } from './quarter'

export type WorkType = 'all' | 'cmp' | 'tkt' | 'case'

/** The closed work of a period: tasks first, then tickets, then the tasks of cases. */
export function useClosedWork() {
  const filters = useVisitState('filters', () => ({
    ...quarterOf(today()),
    type: 'all' as WorkType,
  }))
  const applied = ref({ ...filters.value })

  function read<Stored>(type: WorkType, address: string, toRow: (stored: Stored) => ScoreRow) {
    const isAsked = () => ['all', type].includes(applied.value.type)
    const params = () => {
      const { start_date, end_date } = applied.value
      return { start_date, end_date, entity_id: session.text('ENTITY_ID') }
    }
    return useRecordList(() => (isAsked() ? address : ''), { params, toRow })
  }
  const kinds = [
    read('cmp', '/assigned_tasks_completed_filter', taskRow),
    read('tkt', '/get_ticketScore/ticket_allocation/filter', ticketRow),
    read('case', '/completed_casebased_tasks_filter', caseRow),
  ]

  async function readAgain() {
    await Promise.all(kinds.map((kind) => kind.readAgain()))
  }

  function apply() {
    applied.value = { ...filters.value }
    return readAgain()
  }

  return reactive({
    filters,
    rows: computed(() => kinds.flatMap(({ rows }) => rows)),
    reading: computed(() => kinds.some(({ reading }) => reading)),
    failed: computed(() => kinds.some(({ failed }) => failed)),
    readAgain,
    apply,
  })
}
