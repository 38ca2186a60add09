/*
 * Measures two reads of the local back end within this process, so no page is opened and the first
 * argument of `begin` stays unused. Each `begin` fills the records of its own call before any time
 * is taken. The function it returns then times a single read, whose callback also checks that the
 * expected rows came back.
 */
import { visibleRows } from '../../backend/engine/scope'
import { Query } from '../../backend/engine/request'
import { list } from '../../backend/mechanisms/list'
import { findTable } from '../../backend/tables'
import { callOf } from '../../backend/testing'
import type { Measurement } from './measurement'
import { numbers } from './numbers'
import { timed } from './timed'

/** With ten times as many rows, comparing each one with all others would take a hundred times as long. */
const growth = { sizes: [1_000, 10_000], aim: 40, runs: 15 }

export const reportingLines: Measurement = {
  title: 'What someone may see in the local back end, by the people below them',
  ...growth,
  begin(_, size) {
    const call = callOf('Technician')
    const insert = (table: string, row: object) => call.records.insert(table, { ...row, entity_id: 1 }).id
    const line = [call.records.where('employee', { name: 'Imran' })[0]!.id]
    // The employee at place n of the line reports to the one at (n - 1) / 2, rounded down: 1 and 2
    // report to 0, 3 and 4 to 1. This tree is only about 13 levels deep with 10,000 people.
    const hire = () =>
      line.push(
        insert('employee', { name: 'Reportee', reporting_to: line[Math.floor((line.length - 1) / 2)] }),
      )
    numbers(size).forEach(hire)
    // Belongs to the last person hired, on the lowest level, so finding it takes the whole way
    // down the tree.
    const own = insert('monthly_actual', { emp_id: line.at(-1), month: 'Apr' })
    return () => ({
      'from a new employee to rows': timed(() => {
        // Clears the cached reporting lines.
        hire()
        return visibleRows(call, findTable('monthly_actual')).some(({ id }) => id === own)
      }),
    })
  },
}

export const filteredRows: Measurement = {
  title: 'A filtered list of the local back end, by its rows',
  ...growth,
  begin(_, size) {
    const call = callOf('Administrator')
    // Spreads the rows evenly over departments 1 to 8. Department 3 gets 125 of 1,000, more than
    // the tenth that the check below asks for.
    for (const number of numbers(size))
      call.records.insert('subdepartment', { name: `Team ${number}`, department_id: (number % 8) + 1 })
    const read = list('subdepartment', { by: 'department_id' })
    return () => ({
      'from request to rows': timed(() => {
        const { data } = read({ ...call, query: new Query('department_id=3') }) as { data: unknown[] }
        return data.length > size / 10
      }),
    })
  },
}
