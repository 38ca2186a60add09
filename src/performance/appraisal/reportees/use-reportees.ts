/*
 * Keeps the list of employees whom one person rates, together with the selected role, filters and
 * launched period. When the launched periods arrive, one of them is chosen and the rows are read
 * for it; a new employee makes the periods load again, which starts the same path. Each search
 * stores its role, period and filters in the visit state, from which the next visit starts. Before
 * a reportee's ratings open, the server is asked, and a refusal becomes the notice.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useFilterLevels } from '@/frame/filters/filter-levels'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { emptyIfMissing, useListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { logFailure } from '@/kit/requests/log'
import { reasonOf } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'
import { fullName } from '@/frame/people/user-name'
import { hasOpened, latestOpened, periodKey, useLaunchedPeriods, type LaunchedPeriod } from '../rating/period'
import type { RatingSettings } from '../rating/raters'
import type { ScorecardRequest } from '../rating/scorecard-request'
import { flowOf, statusOf, type ListedReportee, type ReporteeRow, type Role } from './flow'
import { askGate } from './gate'
import { placeLevels } from './place-levels'
import { shownRatings } from './rating-columns'

/** Lists the employees whom someone rates in one role and period, with the status of their appraisals. */
export function useReportees(employee: () => Id, settings: () => RatingSettings) {
  /** The role, filters and period, which are restored when the user returns from the ratings. */
  const visit = useVisitState('reportees', () => ({
    role: 1 as Role,
    period: '',
    places: {} as Record<string, Id[]>,
  }))
  const role = ref<Role>(visit.value.role)
  const filters = useFilterLevels(placeLevels())
  // The stored choices have to be back in the filters before the first search, because a search
  // overwrites the stored visit with the current choices.
  for (const { key } of filters.levels) filters.choose(key, visit.value.places[key] ?? [])
  const periods = useLaunchedPeriods(employee)
  const period = shallowRef<LaunchedPeriod | null>(null)
  /** The role for which the rows were loaded. A newly selected role applies only to the next search. */
  const readAs = ref<Role>(role.value)

  // The later keys replace those of the spread row, so formatted ratings and "-" for spared
  // appraisers win over the raw values.
  const { rows, show, ...listed } = useListedRows<ReporteeRow, ListedReportee>('Reportees', (row) => {
    const flow = flowOf(row, settings())
    return {
      ...row,
      ...shownRatings(row, settings()),
      appraiser1_name: flow.spared.app1 ? '-' : row.appraiser1_name,
      appraiser2_name: flow.spared.app2 ? '-' : row.appraiser2_name,
      full_name: fullName(row),
      flow,
      status: statusOf(flow, readAs.value, settings()),
    }
  })

  function GenarateAppraisalFlowDataSet() {
    // Without a period there is nothing to ask for. The resolved promise lets callers wait in both
    // cases.
    if (!period.value) return Promise.resolve()
    readAs.value = role.value
    // The choices are copied, so later changes in the filters reach the stored visit only with the
    // next search.
    visit.value = {
      role: role.value,
      period: period.value.year_reviews,
      places: Object.fromEntries(filters.levels.map(({ key }) => [key, [...filters.choices[key]!]])),
    }
    const params = {
      entity_id: session.text('ENTITY_ID'),
      personType: role.value,
      ...filters.words,
      employee_id: employee(),
      ...periodKey(period.value),
    }
    return show(emptyIfMissing($tenant.get('ratingAppraisalCheck', { params })))
  }
  function choose(next: LaunchedPeriod) {
    period.value = next
    return GenarateAppraisalFlowDataSet()
  }
  watch(
    () => periods.rows,
    (launched) => {
      // Cleared first, so that nothing of the previous employee stays on screen if no period has
      // been launched.
      rows.value = []
      period.value = null
      // The visited period wins if it has opened, then the latest opened one, then the first in
      // the list.
      const visited = launched.find((one) => hasOpened(one) && one.year_reviews === visit.value.period)
      const next = visited ?? latestOpened(launched) ?? launched[0]
      if (next) void choose(next)
    },
  )
  watch(employee, () => {
    // Without this, a period visited for the previous employee would be preferred to the latest
    // opened one of the new employee.
    visit.value.period = ''
    void periods.readAgain()
  })

  const checking = ref(false)
  const notice = ref('')

  /** Returns the request for a reportee's ratings, or shows why they cannot be opened and returns null. */
  async function scoreNowchecking(row: ListedReportee, person: ScorecardRequest['personType']) {
    const { department_id, sub_department_id } = filters.words as Record<string, Id>
    const request = {
      entity_id: session.text('ENTITY_ID'),
      personType: person,
      department_id,
      sub_department_id,
      employee_id: row.id,
      ...periodKey(period.value!),
      year_reviews: period.value!.year_reviews,
    } as ScorecardRequest
    checking.value = true
    try {
      // An empty answer clears the previous notice and lets the request through. Any other text is
      // shown, and the caller gets null.
      notice.value = await askGate(request, row, role.value, settings())
      return notice.value ? null : request
    } catch (error) {
      logFailure('Way to the ratings', error)
      notice.value = `The ratings could not be opened. ${reasonOf(error)}`
      return null
    } finally {
      // Runs after success, refusal and failure alike, although each of them returns earlier.
      checking.value = false
    }
  }

  // `reactive` unwraps the refs, so users of the result read and set `role` or `period` without
  // `.value`.
  return reactive({
    ...listed,
    rows,
    role,
    readAs,
    filters,
    periods,
    period,
    notice,
    checking: computed(() => checking.value),
    choose,
    chooseRole: (next: Role) => void (role.value = next),
    closeNotice: () => void (notice.value = ''),
    readAgain: GenarateAppraisalFlowDataSet,
    scoreNowchecking,
  })
}

export type Reportees = ReturnType<typeof useReportees>
