import { reactive } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { wasRejected } from '@/kit/requests/rejections'
import { partlySaved, notSaved } from '@/kit/requests/partly-saved'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { useWriting } from '@/kit/requests/writing'
import { editRow, entryRow } from './row-bodies'
import { flagOf, MONTHS, SECTIONS, type Section, type StatementHeader, type StatementRow } from './statement'
import type { StatementKind } from './statement-kinds'

export type Sheet = Record<Section, StatementRow[]>

/** Loads the saved rows of a section. */
export const readSection = (kind: StatementKind, id: StatementHeader['id'], section: Section) =>
  rowsOrNone<StatementRow>(
    $tenant.get(kind.view, { params: { id, flag: flagOf(section), entity_id: session.text('ENTITY_ID') } }),
  )

/** Returns the monthly amounts of a row as one string, or an empty string if there are none. */
const monthsOf = (row: StatementRow) => {
  const text = MONTHS.map((month) => row[month] ?? '').join('|')
  return /[^|]/.test(text) ? text : ''
}

/**
 * Saves a statement row by row. A retry sends only the missing rows, and adds none twice after a lost
 * response.
 */
export function useStatementSave(kind: StatementKind, header: () => StatementHeader, sheet: Sheet) {
  /** The saved monthly amounts of each row, or null if it is not certain what was saved. */
  const held = new Map<StatementRow, string | null>()
  /** Sections with new rows that may have been saved, or whose ids are not known. */
  const mayBeSaved = new Set<Section>()
  const { busy: saving, write: attempt } = useWriting(kind.title)

  const isDue = (row: StatementRow) => row.id === undefined || held.get(row) !== monthsOf(row)
  const isUnsaved = (row: StatementRow) => (held.has(row) ? held.get(row) : '') !== monthsOf(row)

  async function write(section: Section, row: StatementRow) {
    const months = monthsOf(row)
    held.set(row, null)
    if (row.id === undefined) {
      const { data } = await $tenant.post(kind.row, { [kind.row]: entryRow(section, row, header()) })
      row.id = data?.data?.id ?? null
      if (row.id === null) mayBeSaved.add(section)
    } else {
      const body = editRow(section, row, sheet[section].indexOf(row), kind)
      await $tenant.put(path`${kind.row}/${row.id}`, { [kind.row]: body })
    }
    held.set(row, months)
  }

  /** Finds the new rows that were saved although the response was lost. */
  async function findNewRows() {
    for (const section of mayBeSaved) {
      const rows = await readSection(kind, header().id, section)
      for (const row of sheet[section].filter(({ id }) => !id)) {
        const stored = rows.find(({ particular }) => particular === row.particular)
        row.id = stored?.id
        if (stored) held.set(row, monthsOf(stored))
      }
      mayBeSaved.delete(section)
    }
  }

  /** Saves the rows of some sections, either all of them or those that have changed. */
  async function store(sections: readonly Section[], all = false) {
    await findNewRows().catch(partlySaved('It could not be checked which rows are saved.'))
    const lines = sections.flatMap((section) => sheet[section].map((row) => ({ section, row })))
    const { failed } = await sendAll(
      all ? lines : lines.filter(({ row }) => isDue(row)),
      ({ section, row }) => write(section, row),
    )
    if (!failed.length) return
    for (const { item, error } of failed) {
      if (item.row.id === undefined && !wasRejected(error)) mayBeSaved.add(item.section)
    }
    throw notSaved(failed, ({ row }) => row.particular)
  }

  /** Notes in the header whether assets and liabilities differ in any month. */
  const mark = (flag: 0 | 1) =>
    $tenant
      .put(path`/${kind.header}/${header().id}`, { [kind.header]: { flag } })
      .catch(
        partlySaved(`The statement does not show yet that the balance ${flag ? 'differs' : 'is right'}.`),
      )

  /** Notes in the header who has changed the rows. */
  const audit = () =>
    $tenant
      .put(path`${kind.header}/${header().id}`, {
        [kind.header]: { active: true, updated_by_id: session.number('USER_ID') },
      })
      .catch(partlySaved('The rows are saved, but the statement does not show yet who changed them.'))

  return reactive({
    saving,
    attempt,
    store,
    mark,
    audit,
    /** Remembers rows that were just loaded as saved. */
    hold: (rows: readonly StatementRow[]) => rows.forEach((row) => held.set(row, monthsOf(row))),
    isStored: (row: StatementRow) => !isUnsaved(row),
    /** Returns the unsaved rows as strings. They include the names, because all cleared rows look the same. */
    unsaved: () =>
      SECTIONS.flatMap((section) =>
        sheet[section].filter(isUnsaved).map((row) => row.particular + monthsOf(row)),
      ),
  })
}
