import type { Id } from '@/kit/values/ids'
import { flagOf, MONTHS, type Section, type StatementHeader, type StatementRow } from './statement'
import type { StatementKind } from './statement-kinds'

/** The amounts as they are written: an empty cell and the number 0 are null, a typed "0" stays. */
const amounts = (row: StatementRow) => ({
  ...Object.fromEntries(MONTHS.map((month) => [month, row[month] || null])),
  total: Number(row.total) || null,
})

const group = (section: Section, row: StatementRow) =>
  section === 'income' ? {} : { [section]: row[section] }

/** A new row, which names its statement whole. */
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

/** A changed row; what it does not name stays as it is stored. */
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

/** A row as it stood when its statement was opened. Its section is not kept. */
export const historyRow = (row: StatementRow, type: Id) => ({
  sno: row.sno,
  ...amounts(row),
  particular: row.particular,
  type,
  flag: 0,
})
