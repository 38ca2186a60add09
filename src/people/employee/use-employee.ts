import { computed, ref, shallowRef } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { addressOfPosition } from '@/frame/places/position-address'
import { hasProduct } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import { selectFilled } from '@/kit/dialogs/focus'
import { rowsOrNone } from '@/kit/requests/list-of'
import { today } from '@/kit/values/dates'
import { sameId, toId, toIds, type Id } from '@/kit/values/ids'
import { isOff, isOn as isSwitchedOn } from '@/kit/values/switches'
import { logFailure } from '@/kit/requests/log'
import { neededRead } from '@/kit/requests/needed-read'
import { path } from '@/kit/requests/path'
import { latestOnly } from '@/kit/requests/latest-only'
import { usePeople, withOtherCompanies } from '../reporting/people'
import { changedRoutes, type RouteRow } from '../route-parts'
import { formTabs } from './employee-fields'
import { employeeForm, type EmployeeForm, type EmployeeRecord } from './employee-form'
import type { Field } from './field-kinds'
import type { FieldSetting, FieldSettings } from './field-settings'
import type { FormMode } from './mandatory'
import { devicePosition } from '@/frame/places/device-position'
import { useEmployeeLists, type Option } from './use-employee-lists'
import { useNewHead } from './use-new-head'

type Following = 'subdepartments' | 'subchannels'

/** The state of the employee form: the loaded record, the pick lists, and what changes along with a field. */
export function useEmployee(mode: FormMode, id?: string) {
  const form = ref(employeeForm())
  const loaded = shallowRef<EmployeeRecord>()
  const people = usePeople()
  const namedPeople = withOtherCompanies(people, () => {
    const { reporting_to, appraisers, reviewer } = form.value
    return [reporting_to, ...appraisers, reviewer]
  })
  const head = useNewHead(form, loaded, people)
  const lists = useEmployeeLists(form, { isNew: mode === 'add', people })
  const locating = ref(false)

  const entity_id = session.text('ENTITY_ID')

  const settings = shallowRef<FieldSettings>({})
  rowsOrNone<FieldSettings>($tenant.get('employee_setting', { params: { active: true, entity_id } }))
    .then((rows) => (settings.value = rows.at(-1) ?? {}))
    .catch((error) => logFailure('Field settings', error))

  /** Whether this is the head of the organisation, who reports to no one. */
  const isTop = computed(() => isSwitchedOn(loaded.value?.higher_position))

  /** Whether the tenant uses a field. Fields without a setting are always on. */
  const isOn = (setting?: FieldSetting) => !setting || !isOff(settings.value[setting])
  const withoutColumns = computed(() =>
    isOn('reprimanded_from_to') ? [] : ['reprimanded_from', 'reprimanded_to'],
  )
  const isShown = ({ setting, modes, after }: Field) =>
    isOn(setting) && (modes?.includes(mode) ?? true) && (!after || Boolean(form.value[after]))

  const tabs = formTabs.filter(({ product }) => !product || hasProduct(product))

  async function readRecord() {
    loaded.value = (await $tenant.get(path`employee/${id}`)).data.data as EmployeeRecord
    form.value = employeeForm(loaded.value)
    head.restart()
    routes = form.value.route_id

    for (const list of ['subdepartments', 'subchannels', 'states', 'cities'] as const) lists[list].readAgain()
  }

  const reading = neededRead(id ? readRecord : () => Promise.resolve())

  /** Lists that must be reloaded after a change, to find out which of the chosen entries they still offer. */
  const awaited = new Set<Following>()

  /** Reloads a list, and clears the chosen entries that it no longer offers. */
  async function follow(name: Following) {
    awaited.add(name)
    await lists[name].readAgain()
    const { rows, reading, failed } = lists[name]
    if (reading || failed) return
    awaited.delete(name)
    keepOffered[name](rows)
  }

  const hasChosen = (name: Following) =>
    name === 'subdepartments' ? Boolean(form.value.subdepartment_id) : form.value.sub_channels.length > 0
  const needed = () => [...awaited].filter(hasChosen)

  /** Loads missing lists from which something is chosen. Returns false if one of them fails. */
  async function followChoices(): Promise<boolean> {
    await Promise.all(needed().map(follow))
    return needed().length === 0
  }
  const keepOffered = {
    subdepartments(rows: readonly Option[]) {
      const { subdepartment_id } = form.value
      if (!rows.some(({ id }) => sameId(id, subdepartment_id))) form.value.subdepartment_id = null
    },
    subchannels(rows: readonly Option[]) {
      form.value.sub_channels = form.value.sub_channels.filter((one) =>
        rows.some(({ id }) => sameId(id, one)),
      )
    },
  }

  /** The names of the saved record's choices, by field. A new array would redraw the field's pick list. */
  const savedChoices = computed(() => {
    const names: Partial<Record<keyof EmployeeForm, readonly unknown[]>> = {}
    for (const { value } of formTabs.flatMap(({ sections }) => sections).flatMap(({ fields }) => fields)) {
      const field = value.replace(/_id$/, '')
      const name = loaded.value?.[`${field}_name`]
      if (name) names[value] = [{ id: loaded.value?.[field], name }]
    }
    return names
  })

  /**
   * Returns names for chosen records that may be missing from their list, such as people of other companies.
   */
  const former = ({ kind, value }: Field) =>
    kind === 'person' || kind === 'appraisers' ? namedPeople.rows : savedChoices.value[value]

  async function locate() {
    if (!form.value.auto_position) return
    locating.value = true
    const position = await devicePosition()
    if (position) {
      form.value.latitude = String(position.latitude)
      form.value.longitude = String(position.longitude)
      await findAddress()
    } else form.value.auto_position = false
    locating.value = false
  }

  const latestAddress = latestOnly()
  /** The latest address lookup. Saving waits for it. */
  let lookup: Promise<void> | undefined
  const findAddress = () => (lookup = readAddress())

  async function readAddress() {
    const { latitude, longitude, address } = form.value
    if (!Number(latitude) || !Number(longitude)) return latestAddress.drop()
    const found = await latestAddress(addressOfPosition(latitude, longitude))
    // Keep an address that the user has typed in the meantime.
    if (!found || found === address || form.value.address !== address) return
    form.value.address = found
    await selectFilled([found])
  }

  /** Whether a technician has moved to another branch, but may still have the routes of the previous one. */
  const hasOldRoutes = () =>
    hasProduct('MIROVANE_FMS') &&
    isOn('route_master') &&
    form.value.route_id.length > 0 &&
    !sameId(form.value.branch_id, toId(loaded.value?.branch))

  /** Returns what the user should know about the value of a field. */
  function hintFor({ value }: Field): string | undefined {
    if (!loaded.value) return undefined
    if (value === 'effectivefrom' && (form.value.effectivefrom ?? '') > today())
      return 'The changes apply as soon as they are saved'
    if (value === 'reporting_to') return head.hint()
    if (value === 'branch_id' && hasOldRoutes()) return 'Check the routes under "Field work", too'
    return undefined
  }

  /** The routes before the latest change. */
  let routes: Id[] = []

  /** What happens after the user has changed a field. */
  const consequences: Partial<Record<keyof EmployeeForm, () => unknown>> = {
    department_id: () => follow('subdepartments'),
    channel: () => follow('subchannels'),
    secondary_branch() {
      form.value.secondary_route = []
      return lists.followBranches()
    },
    country() {
      form.value.state = form.value.city = null
      return Promise.all([lists.states.readAgain(), lists.cities.readAgain()])
    },
    state() {
      form.value.city = null
      return lists.cities.readAgain()
    },
    reporting_to: head.changed,
    route_id() {
      // The areas and locations of a new employee are only set when the form is saved.
      if (!loaded.value) return
      Object.assign(form.value, changedRoutes(lists.routes.rows as readonly RouteRow[], routes, form.value))
      routes = form.value.route_id
    },
    auto_position: locate,
  }

  /** Runs when the user leaves a field they have changed. New coordinates need a new address. */
  function committed(field: keyof EmployeeForm) {
    if (field !== 'latitude' && field !== 'longitude') return
    form.value.auto_position = false
    return findAddress()
  }

  /** Also chooses the channel of a sub-channel that the user has just added. It may be new as well. */
  function addChannelOf({ ch_id }: { ch_id: Id }) {
    void lists.channels.readAgain()
    const channel = toIds(ch_id)
    form.value.channel = [...new Set([...form.value.channel, ...channel])]
  }

  return {
    form,
    loaded,
    people,
    namedPeople,
    lists,
    reading,
    locating,
    tabs,
    isTop,
    isOn,
    isShown,
    withoutColumns,
    former,
    hintFor,
    addChannelOf,
    changed: (field: keyof EmployeeForm) => consequences[field]?.(),
    committed,
    followChoices,
    isCircular: head.isCircular,
    addressFound: () => lookup,
  }
}
