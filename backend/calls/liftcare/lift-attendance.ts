/*
 * Reads and updates the attendance of technicians, and answers where an employee and their branch
 * are located. User accounts and employees are separate rows, joined by the account's emp_ref_no
 * and the employee's refno, and the two exported functions follow that link in either direction.
 * Lookups that find nothing lead to nulls and false in the answers, not to errors.
 */
import type { Calls } from '../../engine/call'
import { Refusal } from '../../engine/refusal'
import type { Row, Rows } from '../../engine/table'
import { isRecord, same } from '../../engine/values'
import { changeRow } from '../../mechanisms/write'
import { findTable } from '../../tables'

const attendance = findTable('fms_attendance')

/** Returns the employee whom a user account belongs to. */
export function employeeOf(records: Rows, userId: unknown): Row | undefined {
  // An account without a reference number belongs to no employee. Stopping here avoids a search
  // for an empty refno, which could match an unrelated row.
  const refno = records.get('users', userId)?.emp_ref_no
  return refno ? records.holding('employee', 'refno', refno)[0] : undefined
}

/**
 * The reverse of employeeOf, which gives the first account that carries the employee's reference
 * number.
 */
export const accountOf = (records: Rows, { refno }: Row): Row | undefined =>
  refno ? records.where('users', { emp_ref_no: refno })[0] : undefined

/** Attendance of technicians. */
export const liftAttendanceCalls: Calls = {
  'GET get_visits_data/:user_id/:date': ({ records, path }) => ({
    data: records
      .holding('fms_attendance', 'user_id', path.user_id)
      .filter(({ visit_date }) => same(visit_date, path.date))
      .map(({ id, in_time, out_time, location, latitude, longitude }) => ({
        id,
        in_time,
        out_time: out_time ?? null,
        location,
        latitude,
        longitude,
      })),
  }),
  'PUT update_visits_data/:id': (call) => {
    // The fields sit one level down in the body, under the name of the call.
    const { update_visits_data: sent } = call.body
    if (!isRecord(sent)) throw new Refusal(422, '"update_visits_data" is missing.')
    // Only the leaving time has another name in the request. The remaining fields are passed on
    // under the names they came with.
    const { attendOutTime: out_time, ...where } = sent
    return { data: changeRow(call, attendance, call.path.id, { out_time, ...where }, 'edit_screen') }
  },
  'GET get_logged_emp_desig_dtls/:user_id': ({ records, path }) => {
    const employee = employeeOf(records, path.user_id)
    // The employee's branch takes precedence, and the one on the user account is used if there is
    // no employee or the employee has no branch.
    const branch = records.get('branch', employee?.branch_id ?? records.get('users', path.user_id)?.branch_id)
    return {
      data: {
        user_desig_id: employee?.designation_id ?? null,
        user_branch_id: branch?.id ?? null,
        geo_fencing_flag: branch?.geo_fencing_flag ?? false,
        address: branch?.address ?? null,
        latitude: branch?.latitude ?? null,
        longitude: branch?.longitude ?? null,
      },
    }
  },
  'GET employee_location_details/:user_id': ({ records, path }) => {
    // The answer is a list with exactly one entry, even for a user without an employee, whose
    // entry then holds only nulls and false.
    const place = employeeOf(records, path.user_id)
    return {
      data: [
        {
          address: place?.address ?? null,
          latitude: place?.latitude ?? null,
          longitude: place?.longitude ?? null,
          primary_work_location: place?.primary_work_location ?? false,
        },
      ],
    }
  },
}
