import { fingerprint } from '../forms/unsaved'
import { isRecord } from '../values/copy-of'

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
    const version = versionOf(entry, other, old, sent)
    if (version === 'disputed') disputed.add(place)
    const lines = version === 'theirs' ? their : my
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

/**
 * Returns whose version of an entry counts, given the one loaded at first and the one last sent from here. If
 * both have changed it, the entry is disputed.
 */
export function versionOf(mine: unknown, theirs: unknown, old: unknown, sent: unknown) {
  const known = [old, sent, mine]
  if (known.some((one) => isEqual(one, theirs))) return 'mine'
  const isOwn = !isEqual(sent, old) && isSameFigure(sent, theirs)
  if (!isOwn && isEqual(mine, old)) return 'theirs'
  return isOwn || known.some((one) => isSameFigure(one, theirs)) ? 'mine' : 'disputed'
}

const isEqual = (one: unknown, other: unknown) => fingerprint(one) === fingerprint(other)

/** Whether two entries only differ in how their numbers are written: 250000 comes back as "250000.0". */
const isSameFigure = (one: unknown, other: unknown) => isEqual(asFigures(one), asFigures(other))

function asFigures(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(asFigures)
  if (isRecord(value))
    return Object.fromEntries(Object.entries(value).map(([key, part]) => [key, asFigures(part)]))
  return /^-?(0|[1-9]\d{0,14})(\.\d+)?$/.test(String(value)) ? Number(value) : value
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
