import { reactive } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { useTeam } from '@/frame/people/use-team'
import { useListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { readInBatches, joinedById } from '@/kit/requests/read-in-batches'
import { listOf, noneIfMissing } from '@/kit/requests/list-of'
import { today } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import type { Checklist } from '../checklist'
import { firstPeriod } from '../landing-dates'

interface Filters {
  type: string
  from: string | null
  to: string | null
  departments: Id[]
  people: Id[]
}

const noFilters = (): Filters => ({ type: 'All', from: null, to: null, departments: [], people: [] })

/** Loads the checklists of the signed-in user and of the people who report to them. */
export function useChecklists() {
  const entity_id = session.text('ENTITY_ID')
  const logged_user_id = session.text('USER_ID')
  const filters = useVisitState('filters', noFilters)
  /** The end of the period that the page has proposed. Once it has passed, the next one replaces it. */
  const proposed = useVisitState('proposed end', () => null as string | null)
  const { show, ...list } = useListedRows<Checklist>('Checklists')
  let team: number[] | null = null

  /** Loads the team, and sets the first period unless the user has chosen one before. */
  async function readScope() {
    const users_id = await useTeam({ withFormer: true }).read()
    const asked = readInBatches(users_id, (users_id) =>
      $tenant.get<{ minDate: (string | null)[] | null | 0 }>('getMinDate/ForChecklist/landing', {
        params: { active: true, users_id, logged_user_id, entity_id },
      }),
    )
    const answers = await noneIfMissing(asked)
    const dates = answers.map(({ data }) => (data.minDate ? data.minDate[0] : null)).filter(Boolean)
    const period = firstPeriod(dates.sort()[0], today())
    filters.value.from ??= period.from
    if (!filters.value.to) filters.value.to = proposed.value = period.to
    return users_id
  }

  async function ask() {
    team ??= await readScope()
    if (proposed.value && filters.value.to === proposed.value && proposed.value < today())
      filters.value.to = proposed.value = firstPeriod(null, today()).to
    const { type, from, to, departments, people } = filters.value
    const asked = readInBatches(team, (users_id) =>
      $tenant.get('/chcklistmasters_with_user_id', {
        params: {
          active: true,
          users_id,
          temp_id: type,
          logged_user_id,
          start_date_val: from,
          end_date_val: to,
          entity_id,
          dept_ids: departments.length ? departments : 'no_depts',
          assignee_ids: people.length ? people : 'no_assignees',
        },
      }),
    )
    const answers = await noneIfMissing(asked)
    return { data: { data: joinedById(answers.map((answer) => listOf<Checklist>(answer))) } }
  }
  const readAgain = () => show(ask())
  /** Returns the latest version of a checklist, if it is still in the list. */
  const lookAt = async (id: Id) =>
    listOf<Checklist>(await ask()).find((checklist) => sameId(checklist.id, id))

  /** Resets the filters and reloads the list. */
  function restart() {
    team = null
    filters.value = noFilters()
    return readAgain()
  }

  void readAgain()
  return reactive({ ...list, filters, readAgain, lookAt, restart })
}
