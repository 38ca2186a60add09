/*
 * Stores rejected workbook rows under a fresh unique_string and reports them per batch. The insert
 * answers that key, and the calls that list or remove a batch expect it back. Column names are
 * matched to table fields before anything is stored.
 */
import { randomUUID } from 'node:crypto'
import type { Calls } from '../../engine/call'
import { toMoment } from '../../engine/dates'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { change } from '../../mechanisms/change'
import { list } from '../../mechanisms/list'
import { addRow, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const refused = findTable('in_complete_item')

/** Returns the values that the table has a field for. Workbooks write "BarCode" instead of "barcode". */
const known = (row: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(row).flatMap(([name, value]) => {
      const field = name.toLowerCase()
      return refused.fields.has(field) ? [[field, value]] : []
    }),
  )

/** Rejected items of an uploaded workbook, kept as one batch until someone corrects them. */
export const itemBatchCalls: Calls = {
  'POST in_complete_item_multiple_insert': (call) => {
    const moment = toMoment(call.now)
    // Built once, before the loop, so that all rows of one upload share the same key and moment.
    const batch = {
      unique_string: randomUUID(),
      data_from: call.body.data_from,
      excel_date: moment.slice(0, 10),
      temp_excel_date: moment,
    }
    // The batch is spread last, so a workbook column named like one of its fields cannot replace
    // the shared value.
    for (const row of sentRows(refused, call.body)) addRow(call, refused, { ...known(row), ...batch })
    return { unique_string: batch.unique_string }
  },
  'GET in_complete_item_batch_wise': (call) => {
    const batches = new Map<unknown, Row & { count: number }>()
    for (const row of visibleRows(call, refused)) {
      // Rows of one batch count up as they are met: three rows give 1, 2 and 3. The last row
      // supplies the other values.
      const count = (batches.get(row.unique_string)?.count ?? 0) + 1
      batches.set(row.unique_string, { ...row, count })
    }
    return {
      data: [...batches.values()].map(({ unique_string, excel_date, temp_excel_date, data_from, count }) => ({
        unique_string,
        excel_date,
        temp_excel_date,
        data_from,
        count,
      })),
    }
  },
  'GET in_complete_item_to_unique_string_wise': list('in_complete_item', { by: 'unique_string' }),
  'GET in_complete_item_to_delete': change('in_complete_item', { by: 'unique_string', remove: true }),
}
