import { plainMarks } from '../values/alike'

/**
 * Finds typed text in the entries of pick lists. Several spaces count as one, because saved names may contain
 * more than the screen shows.
 */
export function findText(title: string, typed: string) {
  const words = plainMarks(typed)
    .trim()
    .split(/\s+/)
    .map((word) => word.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'))
  const found = [...plainMarks(title).matchAll(new RegExp(words.join('\\s+'), 'gi'))]
  return found.length
    ? found.map((match): [number, number] => [match.index, match.index + match[0].length])
    : -1
}

/**
 * Returns the rank that Vuetify gives a name among the entries found. 0: the whole name was typed. 1: its
 * start. 2: the start of a later word. 3: another part.
 */
function rankOf(name: string, typed: string): number {
  const found = findText(name, typed)
  if (found === -1) return Infinity
  if (found.some(([start, end]) => start === 0 && end === name.length)) return 0
  if (found.some(([start]) => start === 0)) return 1
  return found.some(([start]) => /[^\p{L}\p{M}\p{N}]/u.test(name[start - 1]!)) ? 2 : 3
}

/** Returns the entry that an open list would offer first for the typed text. */
export function firstFound<Entry>(
  entries: readonly Entry[],
  nameOf: (entry: Entry) => unknown,
  typed: string,
): Entry | undefined {
  const ranks = entries.map((entry) => rankOf(String(nameOf(entry) ?? ''), typed))
  const best = Math.min(...ranks)
  return best === Infinity ? undefined : entries[ranks.indexOf(best)]
}
