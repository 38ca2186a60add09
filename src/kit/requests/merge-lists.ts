import { fingerprint } from '../forms/unsaved'

type Place = number | string

/**
 * Merges two versions of a list: returns `theirs` with the user's changes in it. If both have changed the
 * same line, `merged` contains the user's version and `isDisputed` is true. `settled` is then the list as it
 * was loaded, with the other person's version of these lines.
 */
export function mergeLists(mine: unknown[], theirs: unknown[], read: unknown[], tried: unknown[]) {
  const [my, their, own] = [mine, theirs, tried].map((list) => byPlace(list, read)) as [Lines, Lines, Lines]
  const before: Lines = new Map(read.entries())
  const disputed = new Set<Place>()

  const merged = [...new Set([...their.keys(), ...my.keys()])].flatMap((place) => {
    const [entry, other, old, sent] = [my, their, before, own].map((lines) => lines.get(place))
    const isOthers = [old, sent, entry].every((known) => fingerprint(known) !== fingerprint(other))
    const isTheirs = isOthers && fingerprint(entry) === fingerprint(old)
    if (isOthers && !isTheirs) disputed.add(place)
    const lines = isTheirs ? their : my
    return lines.has(place) ? [lines.get(place)] : []
  })

  return {
    merged,
    isDisputed: disputed.size > 0,
    settled: read.flatMap((old, place) => {
      if (!disputed.has(place)) return [old]
      return their.has(place) ? [their.get(place)] : []
    }),
  }
}

type Lines = Map<Place, unknown>

/**
 * Returns the lines by their index in the loaded list, even if they were changed. New lines have their
 * content as the key.
 */
function byPlace(list: unknown[], read: unknown[]): Lines {
  const free = new Map<string, number[]>()
  read.forEach((line, place) => free.set(fingerprint(line), [...(free.get(fingerprint(line)) ?? []), place]))
  const unchanged = list.map((line) => free.get(fingerprint(line))?.shift())

  const changed = [...free.values()].flat().sort((one, other) => one - other)
  const placeOf = (line: unknown) => {
    const found = changed.findIndex((place) => isSameRow(line, read[place]))
    return found < 0 ? undefined : changed.splice(found, 1)[0]
  }
  return new Map(list.map((line, at) => [unchanged[at] ?? placeOf(line) ?? fingerprint(line), line]))
}

/**
 * Whether two lines are versions of the same row. Rows without an id are matched by their order. Blank rows
 * and plain values never match.
 */
const isSameRow = (line: unknown, before: unknown) =>
  [line, before].every((one) => one instanceof Object && fingerprint(one)) &&
  String(Reflect.get(line as object, 'id') ?? '') === String(Reflect.get(before as object, 'id') ?? '')
