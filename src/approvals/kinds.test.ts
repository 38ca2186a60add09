/*
 * Runs a table of contracts through `contractPurpose` and the `written` function of
 * `approvalKinds.Contract`, checking first what is being decided, then what a rejection would
 * change.
 */
import { expect, test } from 'vitest'
import { approvalKinds, contractPurpose, type DecidedRecord } from './kinds'

/**
 * A contract in force. Added `new_demerged_ids` of `[7]` make it a demerge, while `[]` makes it a
 * cancellation.
 */
const running = { status: 'Contract Approved', quotation_detail_id: 4 }

// The demerge date is matched by type, because `withdrawnDemerge` sets the current day.
test.each<[what: string, contract: DecidedRecord, purpose: string, written: object]>([
  [
    'frees the quotation of a new contract',
    { status: 'Contract Generated', quotation_detail_id: 4 },
    'contract',
    { reject: 'Contract Rejected', lifts: 'Quotation Created', frees: { id: 4 } },
  ],
  ['frees lifts without a quotation', { status: 'Contract Generated' }, 'contract', { lifts: 'Approved' }],
  [
    'of a cancellation changes nothing in the contract',
    { ...running, new_demerged_ids: [] },
    'cancellation',
    {},
  ],
  [
    'of a cancellation keeps a contract in force, even if its status has changed',
    { ...running, status: 'Contract Generated', cancel_flag: true },
    'cancellation',
    {},
  ],
  ['changes nothing in a renewed contract', { ...running, status: 'Contract Renewed' }, 'contract', {}],
  ['changes nothing in a rejected contract', { ...running, status: 'Contract Rejected' }, 'contract', {}],
  [
    'undoes the first demerge',
    { ...running, new_demerged_ids: [7] },
    'demerge',
    { fields: { demerger_flag: false, demerger_date: null, new_demerged_ids: [] } },
  ],
  [
    'undoes a later demerge',
    { ...running, new_demerged_ids: [7], demerged_ids: [8] },
    'demerge',
    { fields: { demerger_flag: true, demerger_date: expect.any(String), new_demerged_ids: [] } },
  ],
])('a rejection %s', (_, contract, purpose, written) => {
  expect(contractPurpose(contract)).toBe(purpose)
  const { written: told } = approvalKinds.Contract
  // The cast is needed because `written` may also be a plain object or absent in its declared
  // type.
  const found = (told as (contract: DecidedRecord) => object)(contract)
  expect(found).toMatchObject(written)
  // `toMatchObject({})` accepts an object with any fields, so rows that expect no change need this
  // exact comparison.
  if (!Object.keys(written).length) expect(found).toEqual({})
})
