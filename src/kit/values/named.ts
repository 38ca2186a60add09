import { plainMarks } from './alike'
import { groupByFirst } from './groups'
import { comparable, sameText } from './same-text'

/**
 * A map by name, for names from workbooks. If no name matches exactly, `get` accepts one with other dashes or
 * apostrophes, unless there are several. It only finds these among the names passed to the constructor.
 */
export class NameMap<Value> extends Map<string, Value> {
  private readonly alike = new Map(
    groupByFirst([...this.keys()], plainMarks).map((names) => [plainMarks(names[0]!), names]),
  )

  override get(name: string): Value | undefined {
    if (this.has(name)) return super.get(name)
    const [only, ...others] = this.alike.get(plainMarks(name)) ?? []
    return only === undefined || others.length ? undefined : super.get(only)
  }
}

/** Whether two names are equal, ignoring case, surrounding spaces, and the kind of dashes and apostrophes. */
export const sameName = (one: unknown, other: unknown) =>
  plainMarks(comparable(one)) === plainMarks(comparable(other))

/** Returns the row with a name from a workbook, as `NameMap` does. For short lists. */
export function findNamed<Row extends { name: string }>(rows: readonly Row[], name: unknown) {
  const exact = rows.find((row) => sameText(row.name, name))
  if (exact) return exact
  const [only, ...others] = rows.filter((row) => sameName(row.name, name))
  return others.length ? undefined : only
}
