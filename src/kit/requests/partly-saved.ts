import { logFailure } from './log'
import { PartlySavedError, unsaved, withReason } from './save-failure'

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

/** Returns an error that names the records that were not saved. */
export function notSaved<Item>(
  failed: readonly Failed<Item>[],
  nameOf: (item: Item) => string | null | undefined,
) {
  const error = failed[0]?.error
  logFailure('Some of several records', error)
  const names = failed.map(({ item }) => nameOf(item) || 'a row without a name')
  return new PartlySavedError(unsaved(error, fewNames(names)))
}
