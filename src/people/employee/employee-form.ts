import type { Attachment } from '@/kit/values/files'
import { toId, toIds, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { blankRow, DETAIL_LISTS, detailSections, type DetailList, type DetailRow } from './detail-sections'

/** An employee as the server sends it. Any field may be missing. */
export type EmployeeRecord = { id: Id } & Record<string, unknown>

export interface PhoneNumber {
  /** Dialling code, such as "+91". */
  prefix: string
  number: string
}

/** A store. An employee's record contains the whole record of each store. */
export type StoreRow = { id: Id; name: string } & Record<string, unknown>

/** The values of the form. Fields that are sent as they are have the names that the server expects. */
export interface EmployeeForm extends Record<DetailList, DetailRow[]> {
  name: string
  last_name: string
  empno: string
  refno: string
  email: string
  mobile: PhoneNumber[]
  profile_pic: Attachment[]

  branch_id: Id | null
  department_id: Id | null
  subdepartment_id: Id | null
  designation_id: Id | null
  category_id: Id | null
  region: Id[]
  channel: Id[]
  sub_channels: Id[]
  store_master: StoreRow[]

  reporting_to: Id | null
  /** One to three people. An entry is null until someone is chosen. */
  appraisers: (Id | null)[]
  reviewer: Id | null
  effectivefrom: string | null
  /** Whether this is a position whose holder is still to be decided (TBD). */
  tbd: boolean
  /** Whether the new employee takes over a TBD position, the one in `tbd_id`. */
  fills_position: boolean
  tbd_id: Id | null

  dob: string | null
  doj: string | null
  gender: string | null
  blood_group: string | null
  qualification: string
  emergency_contact: string
  personal_mobile: string
  residential_area: string
  street1: string
  street2: string
  country: string | null
  state: string | null
  city: string | null
  facebook_link: string
  instagram_link: string
  twitter_link: string
  pinterest_link: string

  team_id: Id[]
  area_id: Id[]
  location: Id[]
  route_id: Id[]
  secondary_branch: Id[]
  secondary_route: Id[]
  week_off: string[]
  safety_shoe_size: string
  has_two_weeler: boolean
  latitude: string
  longitude: string
  address: string
  /** Whether the position was taken from the device. */
  auto_position: boolean
  primary_work_location: boolean
  /** Sent back as it was loaded. */
  ef: unknown
}

const text = (value: unknown) => String(value ?? '')
const textOrNull = (value: unknown) => text(value) || null
const day = (value: unknown) => text(value).slice(0, 10) || null
const list = <Item>(value: unknown): Item[] => (Array.isArray(value) ? [...value] : [])

/** Returns the form values for a saved employee, or empty ones for a new employee. */
export function employeeForm(record: Partial<EmployeeRecord> = {}): EmployeeForm {
  const [links = {}] = list<Record<string, unknown>>(record.social_media_list)
  return {
    name: text(record.name),
    last_name: text(record.last_name),
    empno: text(record.empno),
    refno: text(record.refno),
    email: text(record.email),
    mobile: phoneNumbers(record.mobile),
    profile_pic: list(record.profile_pic),

    branch_id: toId(record.branch),
    department_id: toId(record.department),
    subdepartment_id: toId(record.subdepartment),
    designation_id: toId(record.designation),
    category_id: toId(record.category),
    region: toIds(record.region),
    channel: toIds(record.channel),
    sub_channels: toIds(record.sub_channels),
    store_master: list(record.store_master),

    reporting_to: toId(record.reporting_to),
    appraisers: appraisers(record),
    reviewer: toId(record.reviewer),
    effectivefrom: day(record.effectivefrom),
    tbd: isOn(record.tbd),
    fills_position: false,
    tbd_id: null,

    dob: day(record.dob),
    doj: day(record.doj),
    gender: textOrNull(record.gender),
    blood_group: textOrNull(record.blood_group),
    qualification: text(record.qualification),
    emergency_contact: text(record.emergency_contact),
    personal_mobile: text(record.personal_mobile),
    residential_area: text(record.residential_area),
    street1: text(record.street1),
    street2: text(record.street2),
    country: textOrNull(record.country),
    state: textOrNull(record.state),
    city: textOrNull(record.city),
    facebook_link: text(links.facebook_link),
    instagram_link: text(links.instagram_link),
    twitter_link: text(links.twitter_link),
    pinterest_link: text(links.pinterest_link),

    team_id: toIds(record.team_id),
    area_id: toIds(record.area_id),
    location: toIds(record.location),
    route_id: toIds(record.route_id),
    secondary_branch: toIds(record.secondary_branch),
    secondary_route: toIds(record.secondary_route),
    week_off: Array.isArray(record.week_off)
      ? list(record.week_off)
      : text(record.week_off).split(', ').filter(Boolean),
    safety_shoe_size: text(record.safety_shoe_size),
    has_two_weeler: isOn(record.has_two_weeler),
    latitude: text(record.latitude),
    longitude: text(record.longitude),
    address: text(record.address),
    auto_position: isOn(record.auto_position),
    primary_work_location: isOn(record.primary_work_location),
    ef: record.ef ?? null,

    ...detailRows(record),
  }
}

function phoneNumbers(stored: unknown): PhoneNumber[] {
  const numbers = list<PhoneNumber>(stored).map((entry) => ({ ...entry }))
  return numbers.length > 0 ? numbers : [{ prefix: '+91', number: '' }]
}

function appraisers(record: Partial<EmployeeRecord>) {
  const people = [record.appraiser1, record.appraiser2, record.appraiser3].map(toId)
  const count = Number(record.appraisers) || people.filter((id) => id !== null).length
  // An upload saves the second appraiser, but 1 as their number.
  return people.slice(0, Math.max(Number(people[1]) ? 2 : 1, count))
}

/**
 * Returns the lists of details. Empty ones get a blank row, unless they are fixed and the employee is saved.
 */
const detailRows = (record: Partial<EmployeeRecord>) =>
  Object.fromEntries(
    DETAIL_LISTS.map((name) => {
      const rows = list<DetailRow>(record[name]).map((row) => ({ ...row }))
      const stays = rows.length > 0 || (detailSections[name].fixed && record.id !== undefined)
      return [name, stays ? rows : [blankRow(name)]]
    }),
  ) as Record<DetailList, DetailRow[]>
