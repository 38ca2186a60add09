import { groupByFirst } from '../values/groups'
import { logFailure } from './log'
import { PartlySavedError, unsaved, withReason } from './save-failure'
import { inSentences } from './server-reason'

/** For `catch`: throws an error that says what was saved and what was not, followed by the reason. */
export const partlySaved = (what: string) => (error: unknown) => {
  logFailure(what, error)
  throw new PartlySavedError(withReason(what, error))
}

/** The number of names that are listed; the others are only counted. */
const MOST_NAMES = 3

/**
 * Returns the first names and the number of the others: "Asha Rao, Imran Sheikh, Farah Khan and 297 more".
 */
export function fewNames(names: readonly string[]): string {
  const others = names.length - MOST_NAMES
  return names.slice(0, MOST_NAMES).join(', ') + (others > 0 ? ` and ${others} more` : '')
}

interface Failed<Item> {
  item: Item
  error: unknown
}

/** The number of reasons that are given. Records with other reasons are only named. */
const MOST_REASONS = 3

/** Returns an error that names the records that were not saved, by reason. */
export function notSaved<Item>(
  failed: readonly Failed<Item>[],
  nameOf: (item: Item) => string | null | undefined,
) {
  logFailure('Some of several records', failed[0]?.error)
  const alike = groupByFirst(failed, ({ error }) => unsaved(error))
  const namesOf = (rows: readonly Failed<Item>[]) =>
    fewNames(rows.map(({ item }) => nameOf(item) || 'a row without a name'))
  const messages = alike.slice(0, MOST_REASONS).map((rows) => unsaved(rows[0]!.error, namesOf(rows)))
  const others = alike.slice(MOST_REASONS).flat()
  if (others.length) messages.push(`Not saved for other reasons: ${namesOf(others)}.`)
  return new PartlySavedError(inSentences(messages))
}
