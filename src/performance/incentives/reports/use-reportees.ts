import { computed, reactive } from 'vue'
import { useActiveRecords } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { getReportingTo, peopleBelow } from '@/frame/people/team'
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

/** Everybody who can be reported on, the user's own line among them, and the years to choose from. */
export function useReportees(logged_emp_id: Id = session.text('LOGGED_EMP_ID')) {
  const employees = useActiveRecords<Employee>('employee', {
    toRow: (person) => ({
      ...person,
      emp_full_name: [person.name, person.last_name].filter(Boolean).join(' '),
    }),
  })
  const months = useMonths()

  const line = computed(() => {
    const below = new Set(peopleBelow(employees.rows, logged_emp_id, 'reporting_to').map(({ id }) => id))
    return employees.rows.filter(({ id }) => below.has(id) || sameId(id, logged_emp_id))
  })
  /** In the order in which they are found from the top down. */
  const ids = computed(() => {
    const known = new Set(line.value.map(({ id }) => Number(id)))
    const members = employees.rows.map(({ id, reporting_to }) => ({ id, reporting_to_id: reporting_to }))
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
    /** The user and everybody below, as a list to choose from, and by id. */
    own: part(() => line.value),
    everybody: part(() => employees.rows),
    ids,
    months,
    /** Nothing is asked before it is known for whom, and in which year. */
    isReady: computed(() => (employees.count !== undefined || employees.failed) && months.rows.length === 12),
    isPending: computed(() => employees.reading || months.reading),
    currentYear: computed(() => (months.rows.length === 12 ? yearOf(new Date(), months.rows) : null)),
    years: yearsAround(new Date(), 2, 2),
  })
}

export type Reportees = ReturnType<typeof useReportees>
