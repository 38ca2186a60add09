import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { Filters } from '@/frame/filters/filter-levels'
import { $tenant } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { latestOnly } from '@/kit/requests/latest-only'
import { refreshed } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import type { Entry, Mode } from '../two-lists/entry'
import {
  ANYWHERE,
  kpisOf,
  percentOf,
  readWeightages,
  room,
  rowsIfAny,
  type Weightage,
  type WeightageLine,
} from './weightage'

interface Person extends Entry {
  emp_no: string
  emp_full_name: string
  /** The total of all weightages. Only loaded after a KPI is selected. */
  total_weightage?: number | string | null
}
interface Kpi extends Entry {
  kpi_name_with_code: string
}

interface StoredPerson extends Omit<Person, 'id' | 'name'> {
  employee_id: Id
}
interface StoredKpi extends Omit<Kpi, 'id' | 'name'> {
  kpi_id: Id
}

const toPerson = ({ employee_id, ...person }: StoredPerson): Person => ({
  ...person,
  id: employee_id,
  name: person.emp_full_name,
})
const toKpi = ({ kpi_id, kpi_name_with_code }: StoredKpi): Kpi => ({
  id: kpi_id,
  name: kpi_name_with_code,
  kpi_name_with_code,
})

/** The state of the form: the weightages of several KPIs for one employee, or of one KPI for several. */
export function useWeightageEntry(filters: Filters) {
  const entity_id = session.text('ENTITY_ID')
  const mode = ref<Mode>('employee')
  const picked = shallowRef<Entry | null>(null)
  const locked = ref<Id[]>([])
  const lines = ref<WeightageLine[]>([])
  const latest = latestOnly()

  const hasDepartment = computed(() => filters.choices.department_id!.length > 0)
  const place = () => {
    const { department_id, subdepartment_id } = filters.words
    return { department_id, subdepartment_id }
  }
  /** False while the lists are created. This skips the first load of the KPIs: a selection loads them. */
  let isBegun = false
  const isPicked = (list: Mode) => mode.value === list && picked.value !== null

  /** The employees of the department. After a KPI is selected, only those who have it. */
  const employees = useRecordList<Person, StoredPerson>(
    () =>
      !hasDepartment.value
        ? ''
        : isPicked('kpi')
          ? 'employee_kpi/employee_weightage'
          : 'employee_kpi/filter_by_flag',
    {
      waitsFor: 'Choose a department first',
      params: () =>
        isPicked('kpi')
          ? { ...place(), kpi_id: picked.value!.id, entity_id }
          : { entity_id, ...place(), flag: 'employee', checked: true },
      toRow: toPerson,
    },
  )
  /** The KPIs of the department. After an employee is selected, only their KPIs. */
  const kpis = useRecordList<Kpi, StoredKpi>(
    () =>
      !hasDepartment.value || !isBegun
        ? ''
        : isPicked('employee')
          ? 'employee_kpi/multi_filter'
          : 'employee_kpi/filter_by_flag',
    {
      waitsFor: 'Choose a department first',
      params: () =>
        isPicked('employee')
          ? kpisOf(picked.value!.id)
          : { entity_id, ...place(), flag: 'kpi', checked: true },
      toRow: toKpi,
    },
  )

  isBegun = true

  function startOver() {
    latest.drop()
    picked.value = null
    locked.value = []
    lines.value = []
    return Promise.all([employees.readAgain(), kpis.readAgain()])
  }
  watch(mode, startOver)
  watch(() => JSON.stringify(place()), startOver)

  const lineOf = (person: Person, kpi: Kpi, stored?: Weightage): WeightageLine => ({
    id: stored?.id ?? null,
    employee_id: person.id,
    kpi_id: kpi.id,
    emp_no: person.emp_no,
    emp_full_name: person.emp_full_name,
    kpi_name_with_code: kpi.kpi_name_with_code,
    effective_from: stored?.effective_from ?? null,
    weightage: stored?.weightage ?? 0,
    remaining_weightage:
      mode.value === 'employee'
        ? 100
        : room(stored?.total_weightage ?? person.total_weightage ?? 0, stored?.weightage),
  })
  /** Returns the selected employee or KPI of the lines, even if the selection was cleared since. */
  const subject = () => {
    const [line] = lines.value
    return picked.value?.id ?? (mode.value === 'employee' ? line!.employee_id : line!.kpi_id)
  }
  /**
   * Returns the line for an employee and a KPI. Saved weightages of an employee count even if the KPI is no
   * longer listed. Those of a KPI count only for the listed employees, because others work elsewhere.
   */
  const withPicked = (id: Id, stored?: Weightage) => {
    const isOfEmployee = mode.value === 'employee'
    const [employee, kpi] = isOfEmployee ? [subject(), id] : [id, subject()]
    const person =
      employees.rows.find((row) => sameId(row.id, employee)) ??
      (isOfEmployee && stored ? toPerson(stored) : undefined)
    const measure = kpis.rows.find((row) => sameId(row.id, kpi)) ?? (stored && toKpi(stored))
    return person && measure ? [lineOf(person, measure, stored)] : []
  }

  const readStored = async () => {
    const id = subject()
    if (mode.value === 'employee') return readWeightages({ employee_id: id })
    const params = { ...place(), subdepartment_id: ANYWHERE.subdepartment_id, kpi_id: id }
    const [listed, anywhere] = await Promise.all([
      rowsOrNone<Weightage>($tenant.get('set_weightage/employee_weightage', { params })),
      readWeightages({ kpi_id: id }),
    ])
    // Employees who have moved from another department keep their weightage.
    const isIn = (rows: readonly Weightage[], person: Id) =>
      rows.some(({ employee_id }) => sameId(employee_id, person))
    // The server may also list weightages that were replaced.
    const here = listed.filter(
      ({ id, employee_id }) => !isIn(anywhere, employee_id) || anywhere.some((one) => sameId(one.id, id)),
    )
    const brought = anywhere.filter(
      ({ employee_id }) =>
        !isIn(here, employee_id) && employees.rows.some((person) => sameId(person.id, employee_id)),
    )
    return [...here, ...brought]
  }

  const idOf = (line: Pick<Weightage, 'kpi_id' | 'employee_id'>) =>
    mode.value === 'employee' ? line.kpi_id : line.employee_id
  /** Sorts the lines like the entries of the list, so that a save does not change their order. */
  function inListOrder(unordered: readonly WeightageLine[]) {
    const list = mode.value === 'employee' ? kpis : employees
    const places = new Map(list.rows.map(({ id }, index) => [String(id), index]))
    const placeOf = (line: WeightageLine) => places.get(String(idOf(line))) ?? places.size
    return [...unordered].sort((a, b) => placeOf(a) - placeOf(b))
  }

  /** The weightages that were active when the lines were loaded. */
  let counted: Weightage[] = []
  const recordOf = (id: Id) => counted.find((one) => sameId(idOf(one), id))
  /** Returns what each line is based on, to detect changes made by others. */
  const snapshot = () =>
    lines.value.map((line) => {
      const record = recordOf(idOf(line))
      return [idOf(line), record?.weightage, record?.effective_from, line.remaining_weightage].join()
    })

  const readHolders = async () => {
    const params = { ...place(), kpi_id: subject(), entity_id }
    const answer = await $tenant.get('employee_kpi/employee_weightage', { params })
    return listOf<StoredPerson>(answer).map(toPerson)
  }

  /** Loads the latest weightages and keeps the user's entries. Returns true if others have changed them. */
  async function catchUp(): Promise<boolean> {
    const before = snapshot()
    const now = await refreshed(counted, () => rowsIfAny(readStored()))
    if (mode.value === 'kpi')
      employees.rows = await refreshed([...employees.rows], () => rowsIfAny(readHolders()))
    const ids = new Map([...now, ...lines.value].map((one) => [String(idOf(one)), idOf(one)]))
    const latest = [...ids.values()].flatMap((id) => {
      const line = lines.value.find((one) => sameId(idOf(one), id))
      const isTyped = line && percentOf(line) !== percentOf(recordOf(id) ?? { weightage: null })
      const stored = now.find((one) => sameId(idOf(one), id))
      return withPicked(id, stored).map((next) => (isTyped ? { ...next, weightage: line.weightage } : next))
    })
    counted = now
    locked.value = now.map(idOf)
    lines.value = inListOrder(latest)
    return snapshot().join('; ') !== before.join('; ')
  }

  /** Selects an employee or a KPI, and loads the current weightages. */
  async function pick(row: Entry | null) {
    latest.drop()
    picked.value = row
    locked.value = []
    if (!row) return
    lines.value = []
    const other = mode.value === 'employee' ? kpis : employees
    const read = async () => {
      await other.readAgain()
      return picked.value === row && !other.failed && other.rows.length ? readStored() : null
    }
    try {
      const stored = await latest(read())
      if (!stored) return
      counted = stored
      lines.value = inListOrder(stored.flatMap((weightage) => withPicked(idOf(weightage), weightage)))
      locked.value = lines.value.map(idOf)
    } catch (error) {
      logFailure('Weightages', error)
      // Without the saved weightages, a save would create them again.
      picked.value = null
      global_push_toast('error', `The weightages of ${row.name} could not be loaded. Choose again.`)
    }
  }

  /** Selects the employee or KPI of the lines again, to reload them after a save. */
  function pickAgain() {
    const { employee_id, kpi_id } = lines.value.at(-1)!
    const [list, subject] = mode.value === 'employee' ? [employees, employee_id] : [kpis, kpi_id]
    return pick(list.rows.find(({ id }) => sameId(id, subject)) ?? null)
  }

  const ticked = computed({
    get: () => (picked.value ? lines.value.map(idOf) : []),
    set: (ids) => {
      const isTicked = (id: Id) => ids.some((one) => sameId(one, id))
      const kept = lines.value.filter((line) => isTicked(idOf(line)))
      const added = ids.filter((id) => !lines.value.some((line) => sameId(idOf(line), id)))
      lines.value = inListOrder([...kept, ...added.flatMap((id) => withPicked(id))])
    },
  })

  return reactive({
    mode,
    picked,
    locked,
    lines,
    ticked,
    employees,
    kpis,
    pick,
    pickAgain,
    catchUp,
    reading: computed(() => latest.waiting),
  })
}
