import axios from 'axios'
import { ref, shallowReactive } from 'vue'
import { $http } from '@/frame/http'
import { getCities, getStates, type AddressTarget, type Place } from '@/frame/places'
import { session } from '@/frame/session'
import { toId, type Id } from '@/kit/values/ids'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { latestOnly } from '@/kit/requests/requests'
import { listServiceOrigin } from '@/settings'
import type { EmployeeForm } from './employee-form'

export interface Option {
  id: Id
  name: string
}

/** Lists that are read when the form opens: their address, and the field that names a row. */
const MASTERS = {
  branches: ['branch', 'name'],
  departments: ['department', 'name'],
  designations: ['designation', 'name'],
  categories: ['category', 'name'],
  regions: ['region', 'name'],
  channels: ['channel', 'name'],
  stores: ['store', 'name'],
  teams: ['team', 'team_name'],
  areas: ['area_mstr', 'name'],
  locations: ['location_mstr', 'location'],
  routes: ['route_mstr', 'routeno'],
} as const

/** The masters of field work are read for all entities of the tenant. */
const OF_ALL_ENTITIES: readonly ListName[] = ['teams', 'areas', 'locations', 'routes']

export type MasterName = keyof typeof MASTERS

/** The rest follows from what has been chosen in the form. */
export type ListName =
  | MasterName
  | 'subdepartments'
  | 'subchannels'
  | 'secondaryRoutes'
  | 'positions'
  | 'countries'
  | 'states'
  | 'cities'

type Lists = Record<ListName, readonly Option[]>
type Rows = Record<string, unknown>[]

const NAMES: readonly ListName[] = [
  ...(Object.keys(MASTERS) as MasterName[]),
  'subdepartments',
  'subchannels',
  'secondaryRoutes',
  'positions',
  'countries',
  'states',
  'cities',
]

/** The rows with their id and name in one place for all lists; whatever else they carry stays. */
const options = (rows: Rows, title = 'name'): Option[] =>
  rows.map((row) => ({ ...row, id: toId(row.id)!, name: String(row[title] ?? '') }))

/** Countries, states and cities are known by their code. */
const places = (rows: readonly Place[]): Option[] => rows.map(({ code, name }) => ({ id: code, name }))

/** The pick lists of the employee form; a list that cannot be read stays as it was. */
export function useEmployeeLists() {
  const lists = shallowReactive(Object.fromEntries(NAMES.map((name) => [name, []])) as unknown as Lists)
  const newest = Object.fromEntries(NAMES.map((name) => [name, latestOnly()]))

  /** Tells whether the list now holds the answer to this question. */
  async function fill(name: ListName, asked: Promise<readonly Option[]>): Promise<boolean> {
    try {
      const answer = await newest[name]!(asked)
      if (answer) lists[name] = answer
      return answer !== undefined
    } catch (error) {
      logFailure(`List of ${name}`, error)
      return false
    }
  }

  async function read(address: string, params: Record<string, unknown>, title?: string) {
    const { data } = await $http.get(address, { params })
    return options(data.data, title)
  }

  const entity = { entity_id: session.number('ENTITY_ID') }

  function reload(name: MasterName) {
    const [address, title] = MASTERS[name]
    const scope = OF_ALL_ENTITIES.includes(name) ? {} : entity
    return fill(name, read(address, { active: true, ...scope }, title))
  }

  async function readMasters() {
    await Promise.all((Object.keys(MASTERS) as MasterName[]).map(reload))
    if (lists.secondaryRoutes.length === 0) lists.secondaryRoutes = lists.routes
  }

  const readCountries = () =>
    fill(
      'countries',
      axios.get<Place[]>(`${listServiceOrigin}/country_list`).then(({ data }) => places(data)),
    )

  const readPositions = () =>
    fill('positions', read('employee', { active: true, tbd: true, ...entity }, 'empno'))

  function readSubdepartments(department: Id | null) {
    if (!department) return fill('subdepartments', Promise.resolve([]))
    return fill('subdepartments', read(path`subdepartment/${department}/getbydepartment`, {}))
  }

  const readSubchannels = (channels: readonly Id[]) =>
    fill('subchannels', read('getsubchnlbychannels', { ch_id: channels }))

  const readSecondaryRoutes = (branches: readonly Id[]) =>
    fill(
      'secondaryRoutes',
      $http
        .get('list_route_branchwise_secondary', {
          params: { secondary_branch: branches.length ? branches.map(Number) : '~~nodata~~' },
        })
        .then(({ data }) => options(data.area_mstr, 'routeno')),
    )

  const address: AddressTarget = {
    country: '',
    country_name: '',
    state: '',
    state_name: '',
    city: '',
    city_name: '',
    state_list: [],
    city_list: [],
  }
  const waiting = ref(false)

  async function readStates({ country }: Pick<EmployeeForm, 'country'>) {
    await getStates({ code: country ?? '', name: '' }, address, waiting)
    lists.states = places(address.state_list)
  }

  async function readCities({ country, state }: Pick<EmployeeForm, 'country' | 'state'>) {
    address.country = country ?? ''
    await getCities({ code: state ?? '', name: '' }, address, waiting)
    lists.cities = places(address.city_list)
  }

  return {
    lists,
    reload,
    readMasters,
    readCountries,
    readPositions,
    readSubdepartments,
    readSubchannels,
    readSecondaryRoutes,
    readStates,
    readCities,
  }
}
