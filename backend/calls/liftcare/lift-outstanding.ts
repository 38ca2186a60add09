import type { Call, Calls } from '../../engine/call'
import { present } from '../../engine/present'
import { unguarded, visibleRow } from '../../engine/scope'
import { toIds } from '../../engine/values'
import { decidesOn } from '../../mechanisms/approvals/decisions'
import { CONTRACT } from '../../mechanisms/liftcare/agreements'
import { storeSet } from '../../mechanisms/sets'
import { openTo } from '../../mechanisms/versions'
import { removeRow, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const owed = findTable('lift_outstanding')

/** Saves what the lifts of a contract owe when it begins. Approvers of the contract can do this too. */
function store(call: Call) {
  const { records, body } = call
  const rows = sentRows(owed, body)
  const id = body.contract_detail_id ?? rows[0]?.contract_id
  // The request is empty if nothing is due yet.
  if (id === undefined) return { data: [] }
  const contract = visibleRow(call, findTable(CONTRACT.head), id)
  const table = openTo(call, owed, CONTRACT.type, contract.id)
  const stored = storeSet(call, table, rows, { contract_id: contract.id })
  return { data: stored.map((row) => present(records, owed, row)) }
}

export const liftOutstandingCalls: Calls = {
  'POST multipleInsert/liftOutstanding': store,
  'POST multipleInsert/liftOutstanding_edit': store,
  'PUT update_outstanding': (call) => {
    const { records, body, user } = call
    for (const lift of toIds(body.lift_ids)) {
      // The approvers of a renewal also remove what the lift owed under the previous contract.
      const decides = records
        .holding(CONTRACT.head, 'lift_ids', lift)
        .some(({ id }) => decidesOn(records, CONTRACT.type, id, user.id))
      for (const row of records.holding('lift_outstanding', 'lift_id', lift))
        if (!Number(row.received)) removeRow(call, decides ? unguarded(owed) : owed, row.id, 'edit_screen')
    }
    return { status: 1 }
  },
}
