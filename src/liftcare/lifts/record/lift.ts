/*
 * Defines the fields of a lift and converts between the stored record and the form. `readLift`
 * loads the record, `formOf` turns it into form values based on `BLANK`, and `bodyOf` turns the
 * form into what is sent. `BLANK` is the single source for the field names, their types and their
 * order, so a new field starts there.
 */
import { $api } from '@/frame/requests/http'
import { filledForm } from '@/kit/forms/filled-form'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import type { ReferenceType } from '../reference'
import type { StoredAttribute } from './attributes'
import type { Spare } from './spares'

/**
 * The casts matter because `LiftFields` is derived from `BLANK`: a plain null would give these
 * fields a type that accepts nothing else.
 */
const chosen = null as Id | null
const day = null as string | null
/**
 * Hides the browser's global `document` within this module.
 */
const document = null as string | null

/** The empty form of a lift, in the order in which its fields are sent. */
const BLANK = {
  customer_id: chosen,
  branch_id: chosen,
  area_id: chosen,
  route_no: chosen,
  cus_lift_type: chosen,
  building_id: chosen,
  block_id: chosen,
  lift_make_id: chosen,
  lift_type_id: chosen,
  sub_type: chosen,
  location: chosen,
  distance: '',
  mod_no: '',
  tpn_no: '',
  license_no: '',
  no_of_stops: '',
  floor_designation: '',
  no_of_opening: '',
  capacity: '',
  speed: '',
  no_of_passengers: '',
  operation_type_id: chosen,
  machine_room_position_id: chosen,
  call_function_type_id: chosen,
  controller_mstr_id: chosen,
  mother_board_serial_no: '',
  drive_type_id: chosen,
  highway_landing_type_id: chosen,
  lift_category_id: chosen,
  license_date: day,
  material_delivery_date: day,
  cust_handover_date: day,
  maintenance_takeover_date: day,
  install_maintenance_dept_handover_date: day,
  file_upload: document,
  cust_handover_certificate: document,
  maintenance_hand_certificate: document,
  tcv_certificate: document,
  no_of_lift: null as number | null,
  year_of_installation: '',
  sales_tcv: '',
  os_amount_against_install: '',
  installation_handover_from: '',
  maintenance_from: '',
  reference_type: null as ReferenceType | null,
  reference_type_value: '',
  address: '',
  auto_position: false,
  latitude: '',
  longitude: '',
}

/**
 * Follows `BLANK` automatically, and `Lift` and `LiftBody` follow it in turn.
 */
export type LiftFields = typeof BLANK
export type LiftField = keyof LiftFields

/** The fields that contain the name of a document. */
export type LiftDocument =
  'file_upload' | 'cust_handover_certificate' | 'maintenance_hand_certificate' | 'tcv_certificate'
export type LiftFiles = Partial<Record<LiftDocument, File | null>>

/**
 * Adds what the server sends beyond the form fields, such as names to display, the scope of work,
 * spares and attributes.
 */
export interface Lift extends LiftFields {
  id: number
  lift_code: string
  status: string | null
  customer_name?: string | null
  building_name?: string | null
  block_name?: string | null
  branch_name?: string | null
  lift_make_name?: string | null
  scope_of_work?: { customer_grade_id: Id | null; policy_id: Id | null; ref_no: string | null } | null
  spare_set?: Spare[] | null
  /**
   * Null and undefined differ for `readStoredGroups`: null means no answers yet, while undefined
   * makes it return no groups at all.
   */
  job_history_set?: StoredAttribute[] | null
}

/**
 * Without an argument, this gives the empty form for a new lift.
 */
export const formOf = (stored: Partial<LiftFields> = {}): LiftFields => filledForm(BLANK, stored)

/** Returns a latitude or longitude as it is saved. 0 means that there is none. */
const degrees = (value: string) => (Number(value) ? String(value) : null)

/**
 * Pass `stored` when changing an existing lift, so that `restoreBlanks` can compare the form with
 * the record. A new lift, as in `addLike`, has nothing to compare with. Coordinates that are 0 or
 * not numeric become null; "28.6" stays "28.6".
 */
export function bodyOf(form: LiftFields, stored?: Lift) {
  const body = { ...form, latitude: degrees(form.latitude), longitude: degrees(form.longitude) }
  return stored ? restoreBlanks(body, formOf(stored), stored) : body
}

export type LiftBody = ReturnType<typeof bodyOf>

/** Loads a lift with everything that its form shows. */
export async function readLift(lift_id: Id): Promise<Lift> {
  const [lift] = listOf<Lift>(await $api.get('/getLiftEditData', { params: { lift_id } }))
  // An empty list would otherwise give callers undefined in place of a lift.
  if (!lift) throw new Error(`There is no lift ${lift_id}`)
  return lift
}
