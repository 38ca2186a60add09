import type { Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import type { FieldSetting, FieldSettings } from '../employee/field-settings'

/** Labels of the optional fields by the column of their setting. Some columns have misleading names. */
const FIELD_NAMES: Record<FieldSetting, string> = {
  emergency_contact_no: 'Emergency Contact No',
  address_line: 'Address Lines',
  to_be_desided: 'To be decided (TBD)',
  birth_date: 'Date of Birth',
  date_of_joining: 'Date of Joining',
  gender_flag: 'Gender',
  gender: 'Blood Group',
  blood_group: 'Region',
  channel_division: 'Channel/Division',
  sub_channel_division: 'Sub Channel/Sub Division',
  category_product: 'Category',
  to_be_replaced_for: 'To be replaced for',
  effective_from: 'Effective From',
  documents: 'Documents',
  experience: 'Previous employment',
  investment_declaration: 'Investment declarations',
  bank_details: 'Bank accounts',
  increment_details: 'Increments, training and reprimands',
  area_master: 'Area',
  location_master: 'Location',
  route_master: 'Route',
  team_master: 'Team',
  has_two_wheeler: 'Has a two-wheeler',
  personal_contact_no: 'Personal Contact No',
  residential_area: 'Residential Area',
  qualification: 'Qualification',
  reprimanded_from_to: 'Reprimand dates',
  safety_shoe_size: 'Safety Shoe Size',
  week_off: 'Week Off',
}

/** The two switches of each field, in the order in which they are saved. Employee forms use the last one. */
export const SWITCHES = ['landing', 'add_screen'] as const

/** An optional field with its two switches. */
export type FieldRight = { id: FieldSetting; name: string } & Record<(typeof SWITCHES)[number], boolean>

export interface StoredSettings extends FieldSettings {
  id: Id
}

/**
 * Returns the switches of all fields. If only one row is saved, both switches use it. Missing values are on.
 */
export function fieldRights([landing, add_screen = landing]: readonly StoredSettings[]): FieldRight[] {
  return (Object.keys(FIELD_NAMES) as FieldSetting[]).map((id) => ({
    id,
    name: FIELD_NAMES[id],
    landing: !isOff(landing?.[id]),
    add_screen: !isOff(add_screen?.[id]),
  }))
}

/** Returns the settings to save for one of the switches. */
export const settingsOf = (rights: readonly FieldRight[], right: (typeof SWITCHES)[number]): FieldSettings =>
  Object.fromEntries(rights.map((field) => [field.id, field[right]]))
