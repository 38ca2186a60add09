import { refreshed, sharedEntries } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import {
  completed,
  enter,
  isComputed,
  isInventory,
  MONTH_HEADS,
  MONTHS,
  type Amount,
  type Month,
  type Section,
  type StatementRow,
} from './statement'
import type { StatementKind } from './statement-kinds'
import { readSection, type Sheet } from './use-statement-save'

/** Returns the name of a cell: "Man Power, Apr". */
const cellName = ({ particular }: StatementRow, month: Month) => `${particular}, ${MONTH_HEADS[month]}`
const isTyped = (row: StatementRow) => !isComputed(row) && !isInventory(row)

type Cells = Record<string, Amount>
const cellsOf = (rows: readonly StatementRow[]): Cells =>
  Object.fromEntries(
    rows.filter(isTyped).flatMap((row) => MONTHS.map((month) => [cellName(row, month), row[month]])),
  )

/** Merges the user's entries, cell by cell, with those that others make in the same section. */
export function useSharedSections(kind: StatementKind, id: Id, sheet: Sheet) {
  const merges = new Map<Section, (mine: Cells, theirs: Cells) => Cells>()

  /** Remembers a section as it has just been loaded or saved. */
  function hold(section: Section) {
    const cells = cellsOf(sheet[section])
    const names = Object.fromEntries(Object.keys(cells).map((name) => [name, name]))
    merges.set(section, sharedEntries(cells, names))
  }

  const readAgain = (section: Section) => refreshed(sheet[section], () => readSection(kind, id, section))

  /** Updates the cells that the user has not edited to their latest saved values. */
  async function takeOver(section: Section) {
    const stored = await readAgain(section)
    const cells = merges.get(section)!(cellsOf(sheet[section]), cellsOf(completed(section, stored)))
    for (const row of sheet[section]) {
      row.id ??= stored.find(({ particular }) => particular === row.particular)?.id
      if (!isTyped(row)) continue
      enter(row, Object.fromEntries(MONTHS.map((month) => [month, cells[cellName(row, month)] ?? null])))
    }
  }

  /** Updates the rows that the user has not edited to their latest saved values, and returns these rows. */
  async function follow(section: Section, isStored: (row: StatementRow) => boolean) {
    const stored = await readAgain(section)
    const typed = sheet[section].filter(isTyped)
    const followed = typed.filter(isStored)
    for (const row of followed) {
      const latest = stored.find(({ particular }) => particular === row.particular)
      if (latest) enter(row, Object.fromEntries(MONTHS.map((month) => [month, latest[month]])))
    }
    if (followed.length === typed.length) hold(section)
    return followed
  }

  return { hold, takeOver, follow }
}
