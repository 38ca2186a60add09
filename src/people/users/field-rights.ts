import type { Id } from '../ids'
import type { FieldSetting, FieldSettings } from '../employee/field-settings'

/** The optional fields of an employee by the column that governs them; some columns have the name of another field. */
const FIELD_NAMES: Record<FieldSetting, string> = {
  emergency_contact_no: 'Emergency contact',
  address_line: 'Address lines',
  to_be_desided: 'TBD',
  birth_date: 'Date of birth',
  date_of_joining: 'Date of joining',
  gender_flag: 'Gender',
  gender: 'Blood group',
  blood_group: 'Regions',
  channel_division: 'Channels',
  sub_channel_division: 'Sub-channels',
  category_product: 'Category',
  to_be_replaced_for: 'TBD position',
  effective_from: 'Effective from',
  documents: 'Documents',
  experience: 'Previous employment',
  investment_declaration: 'Investment declarations',
  bank_details: 'Bank accounts',
  increment_details: 'Increments',
  area_master: 'Areas',
  location_master: 'Locations',
  route_master: 'Routes',
  team_master: 'Team',
  has_two_wheeler: 'Two-wheeler',
  personal_contact_no: 'Personal contact number',
  residential_area: 'Residential area',
  qualification: 'Qualification',
  reprimanded_from_to: 'Reprimand dates',
  safety_shoe_size: 'Safety shoe size',
  week_off: 'Week-off days',
}

/** The two switches of a field, in the order in which their settings are stored: employee forms read the last. */
export const SWITCHES = ['landing', 'add_screen'] as const

/** One optional field with its two switches. */
export type FieldRight = { id: FieldSetting; name: string } & Record<(typeof SWITCHES)[number], boolean>

export interface StoredSettings extends FieldSettings {
  id: Id
}

/** The fields as the settings have them; whatever nobody has decided yet is on. */
export function fieldRights([landing, add_screen = landing]: readonly StoredSettings[]): FieldRight[] {
  return (Object.keys(FIELD_NAMES) as FieldSetting[]).map((id) => ({
    id,
    name: FIELD_NAMES[id],
    landing: landing?.[id] ?? true,
    add_screen: add_screen?.[id] ?? true,
  }))
}

/** What is stored for one of the switches. */
export const settingsOf = (rights: readonly FieldRight[], right: (typeof SWITCHES)[number]): FieldSettings =>
  Object.fromEntries(rights.map((field) => [field.id, field[right]]))
