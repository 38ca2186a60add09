import { actingUser, firstStatus, type ApprovalLevel } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { readNumberOf } from '../customers/approved-customers'
import { bodyOf, formOf, type Lift } from './record/lift'
import { scopeFields, spareEntries, spareRows } from './record/spares'
import type { Reference } from './reference'

/** Fields that belong to the first lift. A copy starts without them. */
const OWN = {
  license_no: '',
  license_date: null,
  file_upload: null,
  tpn_no: '',
  mod_no: '',
  mother_board_serial_no: '',
  os_amount_against_install: '',
}

const warn = (message: string) => (error: unknown) => {
  logFailure(message, error)
  global_push_toast('warning', message)
}

/** Adds a lift with the details of another one, if the server cannot copy lifts. */
export function addLike(stored: Lift, own: Reference, levels: ApprovalLevel[]) {
  const user = actingUser()
  const details = { ...bodyOf(formOf(stored)), ...OWN, ...own }
  return $api.post('lift', { lift: { ...details, created_by: user.userId, ...firstStatus(levels, user) } })
}

/** Gives a lift from `addLike` the scope of work and the spares of the other one. */
export async function copyWork({ customer_id, scope_of_work, spare_set }: Lift, lift_id: Id) {
  const spares = spareEntries(spare_set ?? [])
  if (!scope_of_work && !spares.length) return
  const send = async () =>
    $api.post('mutliple_insert_lift_spare', {
      scope_of_work: { ...scopeFields(scope_of_work), lift_id },
      lift_spare_parts: spareRows(spares, lift_id, spares.length ? await readNumberOf(customer_id) : null),
      delete_flag: 'true',
    })
  await send().catch(warn('The scope of work was not copied. Enter it before you finish.'))
}

/** Removes what the server has copied although it belongs to the first lift. */
export const clearOwn = (lift_id: Id) =>
  $api
    .put(path`lift/${lift_id}`, { lift: { ...OWN, updated_by: session.number('USER_ID') } })
    .catch(warn('The copy still has the numbers of the first lift. Correct them before you save.'))
