import axios from 'axios'
import { ref, type Ref } from 'vue'
import { useCountries } from '@/frame/places/countries'
import { PLACES_ADDRESS, type Place } from '@/frame/places/places'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { derivedList, type ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import { isBlank, sameId, toId, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import type { Person } from '../reporting/people'
import type { EmployeeForm } from './employee-form'

export interface Option {
  id: Id
  name: string
}

type Row = Record<string, unknown>

type Position = Option & { tbd?: unknown }
/** Whether a row is a TBD position. The response may include other employees, or leave out this field. */
const isOpenPosition = ({ tbd }: Pick<Position, 'tbd'>) => tbd === undefined || isOn(tbd)

/** Converts a row into an option with `id` and `name`. All other fields are kept. */
const option =
  (title = 'name') =>
  (row: Row): Option => ({ ...row, id: toId(row.id)!, name: String(row[title] ?? '') })

/** Countries, states and cities are identified by their codes. */
const toPlace = ({ code, name }: Place): Option => ({ id: code, name })

/** Loads the pick lists of the employee form. The caller reloads lists that depend on a choice. */
export function useEmployeeLists(
  form: Ref<EmployeeForm>,
  { isNew, people }: { isNew: boolean; people: ListedRows<Person> },
) {
  const entity = { active: true, entity_id: session.text('ENTITY_ID') }

  const ofEntity = (address: string, title?: string) =>
    useRecordList<Option, Row>(address, { params: entity, toRow: option(title) })
  /** Lists for field work contain the records of all entities. */
  const ofTenant = (address: string, title: string) =>
    useRecordList<Option, Row>(address, { params: { active: true }, toRow: option(title) })
  const placesIn = (flag: string, above: string, isAsked: () => boolean) =>
    useRecordList<Option, Place>(() => (isAsked() ? PLACES_ADDRESS : ''), {
      client: axios,
      waitsFor: `Choose a ${above} first`,
      params: () => ({
        flag,
        country_code: form.value.country,
        ...(flag === 'city' && { state_code: form.value.state }),
      }),
      toRow: toPlace,
    })

  const positions = useRecordList<Position, Row>(isNew ? 'employee' : '', {
    params: { ...entity, tbd: true },
    toRow: option('empno'),
  })

  const isFilled = ({ id }: Position) =>
    people.rows.some(({ tbd_id }) => !isBlank(tbd_id) && sameId(tbd_id, id))

  const routes = ofTenant('route_mstr', 'routeno')
  /**
   * Whether secondary routes depend on the secondary branches. Until those change, all routes are offered.
   */
  const followsBranches = ref(false)
  const routesOfBranches = useRecordList<Option, Row>(
    () => (followsBranches.value ? 'list_route_branchwise_secondary' : ''),
    {
      params: () => {
        const branches = form.value.secondary_branch.map(Number)
        return { secondary_branch: branches.length ? branches : '~~nodata~~' }
      },
      member: 'area_mstr',
      toRow: option('routeno'),
    },
  )

  return {
    branches: ofEntity('branch'),
    departments: ofEntity('department'),
    designations: ofEntity('designation'),
    categories: ofEntity('category'),
    regions: ofEntity('region'),
    channels: ofEntity('channel'),
    stores: ofEntity('store'),
    teams: ofTenant('team', 'team_name'),
    areas: ofTenant('area_mstr', 'name'),
    locations: ofTenant('location_mstr', 'location'),
    routes,
    get secondaryRoutes(): ListedRows<Option> {
      return followsBranches.value ? routesOfBranches : routes
    },
    followBranches() {
      followsBranches.value = true
      return routesOfBranches.readAgain()
    },
    subdepartments: useRecordList<Option, Row>(
      () => {
        const { department_id } = form.value
        return department_id ? path`subdepartment/${department_id}/getbydepartment` : ''
      },
      { waitsFor: 'Choose a department first', toRow: option() },
    ),
    subchannels: useRecordList<Option, Row>(() => (form.value.channel.length ? 'getsubchnlbychannels' : ''), {
      waitsFor: 'Choose a channel first',
      params: () => ({ ch_id: form.value.channel }),
      toRow: option(),
    }),
    /** TBD positions that no active employee fills yet, for a new employee to take over. */
    positions: derivedList(
      () => positions.rows.filter((position) => isOpenPosition(position) && !isFilled(position)),
      positions,
    ),
    countries: useCountries(toPlace),
    states: placesIn('state', 'country', () => Boolean(form.value.country)),
    cities: placesIn('city', 'state', () => Boolean(form.value.country && form.value.state)),
  }
}

export type EmployeeLists = ReturnType<typeof useEmployeeLists>
export type ListName = Exclude<keyof EmployeeLists, 'followBranches'>
