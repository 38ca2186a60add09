import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useFilterLevels } from '@/frame/filters/filter-levels'
import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { useListedRows } from '@/kit/lists/listed-rows'
import { logFailure } from '@/kit/requests/log'
import { reasonOf } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'
import { fullName } from '../../profile/employee-name'
import { periodKey, useLaunchedPeriods, type LaunchedPeriod } from '../rating/period'
import type { RatingSettings } from '../rating/raters'
import type { ScorecardRequest } from '../rating/scorecard-request'
import { flowOf, statusOf, waitingFor, type Flow, type Gate, type ReporteeRow, type Role } from './flow'
import { placeLevels } from './place-levels'
import { shownRatings } from './rating-columns'

export interface ListedReportee extends ReporteeRow {
  full_name: string
  flow: Flow
  status: string
}

/** The people whom somebody rates in a role, for one period, with how far each has come. */
export function useReportees(employee: () => Id, settings: () => RatingSettings) {
  const role = ref<Role>(1)
  const filters = useFilterLevels(placeLevels())
  const periods = useLaunchedPeriods(employee)
  const period = shallowRef<LaunchedPeriod | null>(null)
  /** The role in which the rows were read; another choice counts with the next search. */
  const readAs = ref<Role>(1)

  const { rows, show, ...listed } = useListedRows<ReporteeRow, ListedReportee>('Reportees', (row) => {
    const flow = flowOf(row, settings())
    return {
      ...row,
      ...shownRatings(row, settings()),
      appraiser1_name: flow.spared.app1 ? '-' : row.appraiser1_name,
      appraiser2_name: flow.spared.app2 ? '-' : row.appraiser2_name,
      ...{ full_name: fullName(row), flow, status: statusOf(flow, readAs.value, settings()) },
    }
  })

  function GenarateAppraisalFlowDataSet() {
    if (!period.value) return Promise.resolve()
    readAs.value = role.value
    const params = {
      entity_id: session.text('ENTITY_ID'),
      personType: role.value,
      ...filters.words,
      employee_id: employee(),
      ...periodKey(period.value),
    }
    return show($tenant.get('ratingAppraisalCheck', { params }))
  }
  function choose(next: LaunchedPeriod) {
    period.value = next
    return GenarateAppraisalFlowDataSet()
  }
  watch(
    () => periods.rows,
    ([first]) => {
      rows.value = []
      period.value = null
      if (first) void choose(first)
    },
  )
  watch(employee, () => void periods.readAgain())

  const checking = ref(false)
  const notice = ref('')

  /** Asks whether a reportee can be rated now; answers what is opened then. */
  async function scoreNowchecking(row: ListedReportee, person: ScorecardRequest['personType']) {
    const key = periodKey(period.value!)
    const entity_id = session.text('ENTITY_ID')
    checking.value = true
    try {
      const { data } = await $tenant.get<Gate>('scoreNowcheckingratingAppraisal', {
        params: { entity_id, personType: person, employee_id: row.id, ...key },
      })
      notice.value = waitingFor(data, row, role.value, settings())
      if (notice.value) return null
      const { department_id, sub_department_id } = filters.words as Record<string, Id>
      const { year_reviews } = period.value!
      return {
        ...{ entity_id, personType: person, department_id, sub_department_id, employee_id: row.id },
        ...{ ...key, year_reviews },
      } as ScorecardRequest
    } catch (error) {
      logFailure('Way to the ratings', error)
      notice.value = `The ratings could not be opened. ${reasonOf(error)}`
      return null
    } finally {
      checking.value = false
    }
  }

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
