import { logFailure } from './log'
import { HalfwayError, reasonOf } from './save-failure'

/** Fails with what is stored and what is not: `.catch(halfway('The checklist is saved, but not its tasks.'))` */
export const halfway = (what: string) => (error: unknown) => {
  logFailure(what, error)
  throw new HalfwayError(`${what} ${reasonOf(error)}`)
}

/** More are not named one by one. */
const MOST_NAMES = 3

/** "Asha Rao, Imran Sheikh, Farah Khan and 297 more" */
export function fewNames(names: readonly string[]): string {
  const others = names.length - MOST_NAMES
  return names.slice(0, MOST_NAMES).join(', ') + (others > 0 ? ` and ${others} more` : '')
}

interface Failed<Item> {
  item: Item
  error: unknown
}

/** The failure of an action that has stored only some of its records: it names the others. */
export function missing<Item>(
  failed: readonly Failed<Item>[],
  nameOf: (item: Item) => string | null | undefined,
) {
  const error = failed[0]?.error
  logFailure('Some of several records', error)
  const names = failed.map(({ item }) => nameOf(item) || 'a row without a name')
  return new HalfwayError(`Not saved: ${fewNames(names)}. ${reasonOf(error)}`)
}
