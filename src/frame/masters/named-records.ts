import { isBlank, type Id } from '@/kit/values/ids'
import { groupByFirst } from '@/kit/values/groups'
import { NameMap, sameName } from '@/kit/values/named'
import { comparable } from '@/kit/values/same-text'

export interface Named {
  id: Id
  name: string | null
  /** The department of a sub-department. */
  department_name?: string | null
}

/** The record found for a name, or why there is none. */
type Found = { id: Id; fault?: undefined } | { id?: undefined; fault: string }

/**
 * Finds records by names from a workbook, ignoring case and surrounding spaces. A name that several records
 * have is an error.
 */
export function namedRecords(records: readonly Named[]) {
  const bearers = new NameMap(
    groupByFirst(records, ({ name }) => comparable(name)).map((rows) => [comparable(rows[0]!.name), rows]),
  )
  return (name: string, fits: (record: Named) => boolean = () => true): Found => {
    const [first, ...others] = (name.trim() && bearers.get(comparable(name))?.filter(fits)) || []
    if (!first) return { fault: `${name} is not available` }
    if (others.every(({ id }) => String(id) === String(first.id))) return { id: first.id }
    const ids = new Set([first, ...others].map(({ id }) => String(id)))
    const clearer = records.filter((one) => ids.has(String(one.id)) && !sameName(one.name, name))
    const names = clearer.map((one) => one.name).join(', ')
    return { fault: `${name} matches several${names && `: ${names}`}` }
  }
}

/** Returns a filter for the sub-departments of these departments. Commas separate their names. */
export function inDepartments(names: string) {
  const departments = names.split(',')
  return ({ department_name }: Named) =>
    isBlank(department_name) || departments.some((name) => sameName(name, department_name))
}
