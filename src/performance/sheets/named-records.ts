import type { Id } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'

export interface Named {
  id: Id
  name: string | null
}

/** Finds records by the names that stand in a workbook, without regard to case and to blanks around them. */
export function namedRecords(records: readonly Named[]): (name: string) => Id | undefined {
  const ids = new Map<string, Id>()
  for (const { id, name } of records) {
    const key = comparable(name)
    if (key && !ids.has(key)) ids.set(key, id)
  }
  return (name) => ids.get(comparable(name))
}
