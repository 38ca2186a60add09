import type { Id } from '@/kit/values/ids'
import { flagOf, MONTHS, type Section, type StatementHeader, type StatementRow } from './statement'
import type { StatementKind } from './statement-kinds'

/** Returns the amounts as they are sent. Empty cells and the number 0 become null, but a typed "0" stays. */
const amounts = (row: StatementRow) => ({
  ...Object.fromEntries(MONTHS.map((month) => [month, row[month] || null])),
  total: Number(row.total) || null,
})

const group = (section: Section, row: StatementRow) =>
  section === 'income' ? {} : { [section]: row[section] }

/** Returns a new row as it is sent, with all the fields that identify its statement. */
export const entryRow = (section: Section, row: StatementRow, header: StatementHeader) => ({
  ...amounts(row),
  sno: row.sno,
  particular: row.particular,
  ...group(section, row),
  type: header.id,
  fin_year: header.fin_year,
  name_id: header.name_id === null ? null : String(header.name_id),
  company: header.company,
  flag: flagOf(section),
})

/** Returns a changed row as it is sent. Fields that it does not contain keep their saved values. */
export const editRow = (
  section: Section,
  row: StatementRow,
  place: number,
  { numbersRows }: StatementKind,
) => ({
  ...(numbersRows ? { sno: place + 1 } : {}),
  ...amounts(row),
  particular: row.particular,
  ...group(section, row),
  flag: flagOf(section),
})

/** Returns a copy of a row for the history. The history does not record its section. */
export const historyRow = (row: StatementRow, type: Id) => ({
  sno: row.sno,
  ...amounts(row),
  particular: row.particular,
  type,
  flag: 0,
})
