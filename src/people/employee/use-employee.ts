import { computed, ref, shallowRef } from 'vue'
import { $http } from '@/frame/http'
import { addressOfPosition } from '@/frame/position-address'
import { session } from '@/frame/session'
import { toIds, type Id } from '@/kit/values/ids'
import { logFailure } from '@/kit/requests/log'
import { neededRead } from '@/kit/requests/needed-read'
import { path } from '@/kit/requests/path'
import { readPeople, type Person } from '../reporting/people'
import { reportingDefaults, reportingMap } from '../reporting/reporting-line'
import { formTabs, type Field } from './employee-fields'
import { employeeForm, type EmployeeForm, type EmployeeRecord } from './employee-form'
import type { FieldSetting, FieldSettings } from './field-settings'
import type { FormMode } from './mandatory'
import { devicePosition } from './device-position'
import { useEmployeeLists, type ListName, type MasterName, type Option } from './use-employee-lists'

/** One employee in the form: what was read, the lists to choose from, and what follows from a choice. */
export function useEmployee(mode: FormMode, id?: string) {
  const form = ref(employeeForm())
  const loaded = shallowRef<EmployeeRecord>()
  const people = shallowRef<Person[]>([])
  const parentOf = computed(() => reportingMap(people.value))
  const lists = useEmployeeLists()
  const locating = ref(false)

  lists.readMasters()
  lists.readCountries()
  const entity_id = session.number('ENTITY_ID')

  const settings = shallowRef<FieldSettings>({})
  $http
    .get('employee_setting', { params: { active: true, entity_id } })
    .then(({ data }) => (settings.value = data.data.at(-1) ?? {}))
    .catch((error) => logFailure('Field settings', error))

  /** A field without a setting of its own belongs to every tenant. */
  const isOn = (setting?: FieldSetting) => !setting || Boolean(settings.value[setting] ?? true)
  const withoutColumns = computed(() =>
    isOn('reprimanded_from_to') ? [] : ['reprimanded_from', 'reprimanded_to'],
  )
  const isShown = ({ setting, modes, after }: Field) =>
    isOn(setting) && (modes?.includes(mode) ?? true) && (!after || Boolean(form.value[after]))

  const products = session.text('mirovane_product_list').split(',')
  const tabs = formTabs.filter(({ product }) => !product || products.includes(product))

  /** The form is filled once the people are known whom it names. */
  async function readRecord() {
    const [everybody, { data }] = await Promise.all([readPeople(), $http.get(path`employee/${id}`)])
    people.value = everybody
    loaded.value = data.data as EmployeeRecord
    form.value = employeeForm(loaded.value)

    const { department_id, channel, country, state } = form.value
    lists.readSubdepartments(department_id)
    if (channel.length) lists.readSubchannels(channel)
    if (country)
      lists.readStates(form.value).then(async () => {
        if (state) await lists.readCities(form.value)
      })
  }

  const readNewcomer = async () => {
    lists.readPositions()
    people.value = await readPeople().catch((error) => {
      logFailure('Active employees', error)
      return []
    })
  }
  const reading = neededRead(id ? readRecord : readNewcomer)

  /** Keeps of a choice what its new list still offers. */
  const onOffer = (list: ListName, chosen: readonly Id[]) =>
    chosen.filter((one) => lists.lists[list].some((option: Option) => option.id === one))

  async function locate() {
    if (!form.value.auto_position) return
    locating.value = true
    const position = await devicePosition()
    locating.value = false
    if (!position) {
      form.value.auto_position = false
      return
    }
    form.value.latitude = String(position.latitude)
    form.value.longitude = String(position.longitude)
    await findAddress()
  }

  async function findAddress() {
    const { latitude, longitude } = form.value
    if (!Number(latitude) || !Number(longitude)) return
    locating.value = true
    form.value.address = (await addressOfPosition(latitude, longitude)) ?? form.value.address
    locating.value = false
  }

  /** What a choice brings with it in other fields. */
  const consequences: Partial<Record<keyof EmployeeForm, () => unknown>> = {
    async department_id() {
      if (!(await lists.readSubdepartments(form.value.department_id))) return
      const { subdepartment_id } = form.value
      form.value.subdepartment_id =
        onOffer('subdepartments', subdepartment_id ? [subdepartment_id] : [])[0] ?? null
    },
    async channel() {
      if (!(await lists.readSubchannels(form.value.channel))) return
      form.value.sub_channels = onOffer('subchannels', form.value.sub_channels)
    },
    secondary_branch() {
      form.value.secondary_route = []
      return lists.readSecondaryRoutes(form.value.secondary_branch)
    },
    country() {
      form.value.state = form.value.city = null
      return lists.readStates(form.value)
    },
    state() {
      form.value.city = null
      return lists.readCities(form.value)
    },
    reporting_to() {
      const { reporting_to } = form.value
      if (reporting_to) Object.assign(form.value, reportingDefaults(parentOf.value, reporting_to))
    },
    auto_position: locate,
  }

  /** Typed coordinates count once the field is left. */
  function committed(field: keyof EmployeeForm) {
    if (field !== 'latitude' && field !== 'longitude') return
    form.value.auto_position = false
    return findAddress()
  }

  /** A sub-channel added on the way may belong to a channel that is not chosen yet. */
  function addChannelOf({ ch_id }: { ch_id: Id }) {
    const channel = toIds(ch_id)
    form.value.channel = [...new Set([...form.value.channel, ...channel])]
  }

  /** Reads a list again after a record was added to it. */
  const reload = (list: ListName) => {
    if (list === 'subchannels') return lists.readSubchannels(form.value.channel)
    return lists.reload(list as MasterName)
  }

  return {
    form,
    loaded,
    people,
    lists: lists.lists,
    reading,
    locating,
    tabs,
    isOn,
    isShown,
    withoutColumns,
    reload,
    addChannelOf,
    changed: (field: keyof EmployeeForm) => consequences[field]?.(),
    committed,
  }
}
