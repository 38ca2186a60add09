import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { useTeam } from '@/frame/people/use-team'
import { derivedList, emptyIfMissing, useListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { today } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { caseRow, peopleIn, taskRow, ticketRow, type ScoreRow } from './closed-work'
import { quarterOf } from './quarter'

export type WorkType = 'all' | 'cmp' | 'tkt' | 'case'

/** Loads the closed work of the user's team in a period: tasks, then tickets, then tasks of cases. */
export function useClosedWork() {
  const filters = useVisitState('filters', () => ({
    ...quarterOf(today()),
    type: 'all' as WorkType,
    users: [] as Id[],
  }))
  const applied = ref({ ...filters.value })
  const team = useTeam({ withFormer: true })

  function read<Stored>(type: WorkType, address: string, toRow: (stored: Stored) => ScoreRow) {
    const { show, ...listed } = useListedRows(address, toRow)
    async function ask() {
      const { start_date, end_date, type: asked } = applied.value
      if (!['all', type].includes(asked)) return { data: { data: [] } }
      await team.read()
      const params = { start_date, end_date, entity_id: session.text('ENTITY_ID') }
      return emptyIfMissing($tenant.get<{ data: Stored[] }>(address, { params }))
    }
    return reactive({ ...listed, readAgain: () => show(ask()) })
  }
  const kinds = [
    read('cmp', '/assigned_tasks_completed_filter', taskRow),
    read('tkt', '/get_ticketScore/ticket_allocation/filter', ticketRow),
    read('case', '/completed_casebased_tasks_filter', caseRow),
  ]
  /**
   * The names of the chosen people, or of the whole team if no one is chosen. The server returns everyone's
   * work, with names instead of ids.
   */
  const names = computed(() => {
    const { users } = applied.value
    const chosen = [...team.people.value, ...team.former.value].filter(
      ({ id }) => !users.length || users.some((user) => sameId(user, id)),
    )
    return new Set(chosen.map(({ name }) => name.trim()))
  })
  /** Whether a row belongs to the chosen people. Rows without a name only do if no one is chosen. */
  const isShown = (row: ScoreRow) =>
    row.employee_name?.trim()
      ? peopleIn(row).some((name) => names.value.has(name))
      : !applied.value.users.length
  const list = derivedList(() => kinds.flatMap(({ rows }) => rows).filter(isShown), ...kinds)

  function apply() {
    applied.value = { ...filters.value }
    return list.readAgain()
  }
  void apply()

  return { filters, list, people: team.choices, apply }
}
