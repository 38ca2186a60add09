import { computed, reactive } from 'vue'
import { asFormer } from '@/frame/people/former'
import { getReportingTo, peopleBelow } from '@/frame/people/team'
import { useActiveRecords, useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { yearOf, yearsAround } from '../../year/appraisal-year'
import { useMonths } from '../../year/use-months'

interface Employee {
  id: Id
  name: string
  last_name: string | null
  reporting_to: Id | null
  emp_full_name: string
}

const withFullName = (person: Employee): Employee => ({
  ...person,
  emp_full_name: [person.name, person.last_name].filter(Boolean).join(' '),
})

/**
 * Lists all employees, the user's own reportees, and the years to choose from. People who have left are
 * included: they keep what they have earned, and others may still report to them.
 */
export function useReportees(logged_emp_id: Id = session.text('LOGGED_EMP_ID')) {
  const employees = useActiveRecords<Employee>('employee', { toRow: withFullName })
  const former = useRecordList<Employee>(path`employee?active=false&entity_id=${session.text('ENTITY_ID')}`, {
    toRow: (person) => ({
      ...person,
      emp_full_name: asFormer({ name: withFullName(person).emp_full_name }).name,
    }),
  })
  const everybody = computed(() => [...employees.rows, ...former.rows])
  const months = useMonths()

  const line = computed(() => {
    const below = new Set(peopleBelow(everybody.value, logged_emp_id, 'reporting_to').map(({ id }) => id))
    return everybody.value.filter(({ id }) => below.has(id) || sameId(id, logged_emp_id))
  })
  /** The ids of the user and everyone below them, from the top down. */
  const ids = computed(() => {
    // An empty list would ask for the amounts of everyone.
    if (employees.failed) return [Number(logged_emp_id)]
    const known = new Set(line.value.map(({ id }) => Number(id)))
    const members = everybody.value.map(({ id, reporting_to }) => ({ id, reporting_to_id: reporting_to }))
    return getReportingTo(members, logged_emp_id).filter((id) => known.has(id))
  })
  const part = (rows: () => Employee[]) => reactive({ ...employees, rows: computed(rows), ...states })
  const states = {
    count: computed(() => employees.count),
    reading: computed(() => employees.reading),
    failed: computed(() => employees.failed),
  }

  return reactive({
    logged_emp_id,
    /** The user and everyone below them. */
    own: part(() => line.value),
    everybody: part(() => everybody.value),
    ids,
    months,
    /** Whether reports can be loaded: the months are known, and the requests for employees have ended. */
    isReady: computed(() => [employees, former].every(isAnswered) && months.rows.length === 12),
    isPending: computed(() => employees.reading || former.reading || months.reading),
    currentYear: computed(() => (months.rows.length === 12 ? yearOf(new Date(), months.rows) : null)),
    years: yearsAround(new Date(), 2, 2),
  })
}

const isAnswered = ({ count, failed }: ListedRows<Employee>) => count !== undefined || failed

export type Reportees = ReturnType<typeof useReportees>
