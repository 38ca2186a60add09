import { isAxiosError } from 'axios'
import { computed, reactive, shallowRef } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { ifFound } from '@/kit/requests/rejections'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { latestOnly } from '@/kit/requests/latest-only'
import { isBlank, type Id } from '@/kit/values/ids'
import { toMonth, yearOf, yearsAround, type Month } from '../year/appraisal-year'
import { fixedKpiOrder, NO_RATING, ratingSet, type RatingLevel, type RatingSet } from './rating-set'
import { scoreRows, type ScoreRow, type StoredScore } from './score-rows'

interface Employee {
  department: Id | null
  department_name: string | null
}

/** The ratings of one appraisal period. */
export interface RatingRow {
  yrApptyoe: string
  self_rating: number | null
  app1_rating: number | null
  app2_rating: number | null
  reviewer_rating: number | null
}

export interface Scorecard {
  readonly rows: ScoreRow[]
  readonly ratings: RatingRow[]
  readonly months: Month[]
  readonly years: string[]
  readonly year: string
  readonly reading: boolean
  readonly failed: boolean
  /** Whether the user may not see the results of this employee. */
  readonly isRefused: boolean
  /** Whether the tenant has not set up its appraisal year yet. */
  readonly isWithoutYear: boolean
  /** Shows the given year. If it is already shown, it is reloaded. */
  choose(year: string): Promise<void>
  /** Reloads the months and the scorecard, and shows the current year. */
  readAgain(): Promise<void>
}

/**
 * Loads the scorecard of an employee, with the targets and actuals of each KPI in one year. It begins with
 * `firstYear` if users can choose this year, and otherwise with the current one.
 */
export function useScorecard(employee: Id, { plainFormulas = false, firstYear = '' } = {}): Scorecard {
  const entity_id = session.text('ENTITY_ID')
  const rows = shallowRef<ScoreRow[]>([])
  const ratings = shallowRef<RatingRow[]>([])
  const months = shallowRef<Month[]>([])
  const year = shallowRef('')
  const failed = shallowRef(false)
  const isRefused = shallowRef(false)
  const latest = latestOnly()

  /** The employee's department and the levels to show. Loaded once, and again only after an error. */
  let measure: Promise<{ department: string; set: RatingSet }> | null = null

  async function readMeasure() {
    const [person, levels] = await Promise.all([
      $tenant.get<{ data: Employee }>(path`employee/${employee}`),
      readOrNone<RatingLevel>('performance_rating', { active: 'true', entity_id }),
    ])
    const { department, department_name } = person.data.data
    if (isBlank(department)) return { department: '', set: NO_RATING }
    const base = await readOrNone<{ rating: Id | null }>(
      path`get_dept_base_rating/${department}/${entity_id}`,
    )
    return { department: department_name ?? '', set: base ? ratingSet(levels ?? [], base) : NO_RATING }
  }

  /** Returns null if a list cannot be loaded. Without the levels, the server chooses one itself. */
  const readOrNone = <Row>(address: string, params?: object) =>
    rowsOrNone<Row>($tenant.get(address, { params })).catch((error) => {
      logFailure(address, error)
      return null
    })

  const readMonths = async () => {
    const months = $tenant.get('get_usp_appraisal_mstr_creation_mstr_finyr', { params: { entity_id } })
    return (await rowsOrNone<Month>(months)).map(toMonth)
  }

  async function readScores(set: RatingSet, asked: string) {
    const params = {
      entity_id,
      active_year: asked,
      props_employeeId: [employee],
      rating_set_id: set.rating_id ?? undefined,
      rating_superior: set.rating_superior_id,
    }
    const answer = await ifFound(
      $tenant.get<{ performance_AppraisalRatingGraph?: RatingRow[] }>('get_YTD_targets_actuals', { params }),
    )
    if (!answer) return { stored: [], graph: [] }
    return { stored: listOf<StoredScore>(answer), graph: answer.data.performance_AppraisalRatingGraph ?? [] }
  }

  async function read(known: readonly Month[] | null, asked: string) {
    const reading = known ? Promise.resolve(known) : readMonths()
    // If the user may not see this employee, that error counts.
    reading.catch(() => {})
    const { department, set } = await (measure ??= readMeasure())
    const found = await reading
    if (found.length < 12) return { months: [], year: '', rows: [], graph: [] }
    const shown = asked || yearOf(new Date(), found)
    const { stored, graph } = await readScores(set, shown)
    const first = fixedKpiOrder(session.text('domain'), department)
    return {
      months: found,
      year: shown,
      rows: scoreRows(stored, { months: found, first, plainFormulas }),
      graph,
    }
  }

  async function show(asked: ReturnType<typeof read>) {
    failed.value = false
    isRefused.value = false
    try {
      const scorecard = await latest(asked)
      if (!scorecard) return
      rows.value = scorecard.rows
      ratings.value = scorecard.graph
      months.value = [...scorecard.months]
      year.value = scorecard.year
    } catch (error) {
      logFailure('Scorecard', error)
      measure = null
      rows.value = []
      ratings.value = []
      isRefused.value = isAxiosError(error) && error.response?.status === 403
      failed.value = !isRefused.value
    }
  }

  function choose(asked: string) {
    year.value = asked
    return show(read(months.value.length ? months.value : null, asked))
  }
  const readAgain = () => show(read(null, ''))

  const years = yearsAround(new Date())
  // Users who are not employees have no scorecard.
  if (Number(employee)) void choose(years.includes(firstYear) ? firstYear : '')

  return reactive({
    rows,
    ratings,
    months,
    year,
    failed,
    isRefused,
    years,
    reading: computed(() => latest.waiting),
    isWithoutYear: computed(
      () =>
        !latest.waiting &&
        !failed.value &&
        !isRefused.value &&
        Boolean(Number(employee)) &&
        !months.value.length,
    ),
    choose,
    readAgain,
  }) as Scorecard
}
