/*
 * Picks the secondary fields of a lift that have a value and arranges them under group titles. A
 * constant table gives each field its label and, where needed, a formatter or the list in which
 * the name for an id is found. `moreOf` joins this table with the values of one lift. It neither
 * requests lists nor formats anything, but passes `list`, `name` and `format` on with the raw
 * value for its caller to apply.
 */
import { amountIfAny } from '@/kit/values/amounts'
import { shownDate } from '@/kit/values/dates'
import { isUnfilled } from '@/kit/values/ids'
import type { LiftField } from '../record/lift'
import type { LiftView } from './lift-view'

interface Entry {
  label: string
  /** The address of the list with the names, if the lift only has an id, and the field with the name. */
  list?: string
  /**
   * Can be missing even where `list` is set, as for `area_id`, so code that reads the list must
   * allow for that.
   */
  name?: string
  /**
   * Gets the raw value, which is never an unfilled one, because `moreOf` drops those first.
   */
  format?: (value: unknown) => string
}
/**
 * Keys are limited to fields of the lift, so a misspelt one does not compile.
 */
type Entries = Partial<Record<LiftField, Entry>>

/** The entries of a lift that are only shown on demand, in the groups and order of its form. */
const GROUPS: Record<string, Entries> = {
  'Customer and Place': {
    area_id: { label: 'Area', list: 'area_mstr?active=true' },
    location: { label: 'Location', list: 'location_mstr?active=true', name: 'location' },
    cus_lift_type: { label: 'Customer Type', list: 'client_type_mstr?active=true', name: 'clitype' },
    sub_type: { label: 'Customer Sub Type', list: 'client_subtype_mstr?active=true', name: 'clistype' },
    distance: { label: 'Distance' },
  },
  Reference: { mod_no: { label: 'MOD No' }, tpn_no: { label: 'TPN No' } },
  'Technical Data': {
    lift_category_id: { label: 'Lift Category', list: 'lift_category_mstr?active=true', name: 'liftcatg' },
    drive_type_id: { label: 'Drive Type', list: 'drive_type_mstr?active=true', name: 'dtype' },
    highway_landing_type_id: {
      label: 'Highway Landing Type',
      list: 'get_highway_landing_type_mstr?transaction_type=Highwaylandingtype',
    },
    controller_mstr_id: { label: 'Controller', list: 'controller_mstr?active=true', name: 'controller' },
    call_function_type_id: { label: 'Call Function Type', list: 'call_function_type?active=true' },
    operation_type_id: { label: 'Operation Type', list: 'operation_type?active=true' },
    machine_room_position_id: { label: 'Machine Room Position', list: 'machine_room_position?active=true' },
    floor_designation: { label: 'Floor Designation' },
    mother_board_serial_no: { label: 'Mother Board Serial No' },
  },
  'Contract Value and Handover': {
    os_amount_against_install: { label: 'O/S Amount Against Installation', format: amountIfAny },
    installation_handover_from: { label: 'Installation Handover From' },
    maintenance_from: { label: 'Maintenance From' },
    install_maintenance_dept_handover_date: {
      label: 'Installation Maintenance Dept Handover Date',
      format: shownDate,
    },
  },
  Position: { latitude: { label: 'Latitude' }, longitude: { label: 'Longitude' } },
}

/** Returns the entries that are filled in, by group. */
export const moreOf = (lift: LiftView) =>
  Object.entries(GROUPS).flatMap(([title, entries]) => {
    // `Object.entries` widens the keys to plain strings, hence the cast. It keeps the order in
    // which the table is written.
    const filled = (Object.entries(entries) as [LiftField, Entry][])
      .map(([field, entry]) => ({ ...entry, value: lift[field] }))
      .filter(({ value }) => !isUnfilled(value))
    // `flatMap` drops an empty array, so a lift without MOD and TPN numbers shows no "Reference"
    // title at all.
    return filled.length ? { title, entries: filled } : []
  })
