import type { Id } from '@/kit/values/ids'
import { plainCell } from '@/kit/values/read-cells'
import {
  columnName,
  columnsLeftOut,
  type FirstSheet,
  type SheetRow,
  type SheetValue,
} from '@/kit/values/sheets'
import { groupByFirst } from '@/kit/values/groups'
import { NameMap } from '@/kit/values/named'
import { comparable } from '@/kit/values/same-text'
import type { Upload, UploadColumn } from './definition'
import { inDepartments, namedRecords, type Named } from './named-records'

export interface UploadRecord {
  /** The row's number in the sheet, for messages. */
  row: number
  name: string
  fields: Record<string, unknown>
  /** What is wrong with the names of other records in this row, with their headings. */
  unknown?: string[]
}

export interface UploadPlan {
  /** Why no row at all can be sent, with the errors in `details`. */
  refusal?: string
  details: string[]
  records: UploadRecord[]
  /** Rows that cannot be sent because the name of another record is missing, unknown or not unique. */
  orphans: UploadRecord[]
  /** Rows that are sent without a parent, because its name is unknown: "Weight (kgs)". */
  parentless: string[]
  /** Which columns of the sheet are not uploaded, or an empty string. */
  leftOut: string
  /** Rows that are left out because an earlier row has the same name. */
  repeated: Pick<UploadRecord, 'row' | 'name'>[]
}

interface Known {
  /** The names of the active records, which are taken. */
  names: unknown[]
  parents: { id: Id; name: string }[]
  /** The records that `named` columns can refer to, by table. */
  named?: Record<string, Named[]>
}

const cellText = (cell: SheetValue) => (cell === null ? '' : String(plainCell(cell)))

const keyOf = ({ heading }: UploadColumn) => columnName(heading)

/** Returns the column with the names of the records to which the rows belong, if there is one. */
export const parentColumn = ({ columns }: Upload) => columns.find(({ parent }) => parent)

/** Checks a workbook and returns the records to send. Of rows with the same name, only the first counts. */
export function planUpload(sheet: FirstSheet, upload: Upload, known: Known): UploadPlan {
  const { names, rows } = sheet
  const plan: UploadPlan = {
    details: [],
    records: [],
    orphans: [],
    repeated: [],
    parentless: [],
    leftOut: '',
  }
  const refuse = (refusal: string, details: string[]) => ({ ...plan, refusal, details })

  const { columns } = upload
  const needed = columns.filter(({ required }) => required)
  const missing = needed.map(keyOf).filter((key) => !names.includes(key))
  if (missing.length)
    return refuse('Please fill the Mandatory Fields', [`Missing Columns: ${missing.join(',')}`])
  if (rows.length === 0) return refuse('There are no rows below the headings', [])

  const key = keyOf(columns.find(({ field }) => field === 'name')!)
  const stored = new Set(known.names.map(comparable))
  const taken: string[] = []
  const firstRows = new Map<string, SheetRow>()
  const repeated: UploadPlan['repeated'] = []
  for (const row of rows) {
    const name = cellText(row.cells[key]!).trim()
    if (name && stored.has(comparable(name))) taken.push(`Row ${row.number}: ${name}`)
    if (firstRows.has(name)) repeated.push({ row: row.number, name })
    else firstRows.set(name, row)
  }
  if (taken.length) return refuse(upload.taken, taken)

  const empty = needed.flatMap((column) => {
    if (column.named?.blank) return []
    const places = rows
      .filter(({ cells }) => !cellText(cells[keyOf(column)]!).trim())
      .map(({ number }) => number)
    return places.length ? [`Please fill:${keyOf(column)} (row ${places.join(', ')})`] : []
  })
  if (empty.length) return refuse('Please fill the Mandatory Fields', empty)
  plan.repeated = repeated
  const headings = new Set(
    columns.flatMap((column) => [keyOf(column), columnName(column.named?.within ?? '')]),
  )
  plan.leftOut = columnsLeftOut(sheet, (name) => headings.has(name))

  const plain = columns.filter(({ field, parent, named }) => field !== 'name' && !parent && !named)
  const above = parentColumn(upload)
  const nameOthers = namer(upload, known)
  const parentIds = new Map(known.parents.map(({ id, name }) => [name.trim(), id] as const).reverse())
  const looseIds = new NameMap([...parentIds].map(([name, id]) => [comparable(name), id]))
  for (const [name, { number: row, cells }] of firstRows) {
    const fields: UploadRecord['fields'] = { name }
    for (const column of plain) fields[column.field] = plainCell(cells[keyOf(column)] ?? null)
    const record = { row, name, fields }
    if (above?.parent) {
      const { missing, unknown, value = (id) => id } = above.parent
      const parent = cellText(cells[keyOf(above)] ?? null).trim()
      const id = parentIds.get(parent) ?? (unknown && looseIds.get(comparable(parent))) ?? null
      if (id === null && unknown && parent) plan.parentless.push(`${name} (${parent})`)
      if (id === null && missing) {
        plan.orphans.push(record)
        continue
      }
      fields[above.field] = value(id)
    }
    const unknown = nameOthers(record, cells)
    if (unknown.length) plan.orphans.push({ ...record, unknown })
    else plan.records.push(record)
  }
  return plan
}

/** Returns the names that differ from another one only in capitals or spaces. Each is a separate record. */
export const namesakesOf = (records: readonly UploadRecord[]): string[] =>
  groupByFirst(records, ({ name }) => comparable(name).replace(/\s+/g, ' ')).flatMap((alike) =>
    alike.length > 1 ? alike.map(({ name }) => name) : [],
  )

/**
 * Returns a function that adds the ids of named records to a row, and returns what is wrong with their names.
 */
function namer({ columns }: Upload, known: Known) {
  const finders = columns.flatMap(({ heading, field, named }) =>
    named ? [{ heading, field, ...named, find: namedRecords(known.named?.[named.table] ?? []) }] : [],
  )
  return ({ fields }: UploadRecord, cells: SheetRow['cells']) =>
    finders.flatMap(({ heading, field, single, blank, within, find }) => {
      const textUnder = (name: string) => cellText(cells[columnName(name)] ?? null)
      const words = textUnder(heading)
      const names = (single ? [words] : words.split(',')).map((name) => name.trim()).filter(Boolean)
      const fits = within && inDepartments(textUnder(within))
      const found = names.map((name) => find(name, fits || undefined))
      const ids = found.map(({ id }) => id)
      fields[field] = single ? ids[0] : ids
      if (!ids.length && !blank) return [`${heading}: empty`]
      return found.flatMap(({ fault }) => (fault === undefined ? [] : [`${heading}: ${fault}`]))
    })
}
