import { textsOf, type Texts } from '@/kit/requests/row-writer'
import { sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import type { StoredPart } from '../tasks/parts'

/** A task or subtask of the tenant; one that was copied names its template. */
export interface OwnPart extends Texts {
  id: Id
  active?: unknown
  task_template_id?: Id | null
  subtask_template_id?: Id | null
}

type Origin = 'task_template_id' | 'subtask_template_id'

interface Template<Part> {
  /** What the back end takes for new. */
  newer: readonly Part[]
  /** All that is in use of it. */
  all: readonly Part[]
}

/**
 * What a tenant lacks of a template: new parts, and those that an update which broke off has left out. The back end does not
 * name the latter any more, as each copied row bears the highest number of them all. What the tenant has deleted does not
 * come back.
 */
export function missingParts<Part extends StoredPart>(
  { newer, all }: Template<Part>,
  own: readonly OwnPart[],
  origin: Origin,
): Part[] {
  const isAmong = (rows: readonly OwnPart[], part: Part) =>
    rows.some((row) => (origin in row ? sameId(row[origin], part.id) : textsOf(row) === textsOf(part)))
  const inUse = own.filter(({ active }) => !isOff(active))
  // Older copies may not name their templates, and may have been renamed since: only what came later is left out for sure.
  const named = own.flatMap((row) => Number(row[origin]) || [])
  const first = named.length < own.length ? Math.min(...named) : 0
  const leftOut = all.filter(
    (part) => Number(part.id) > first && !isAmong(own, part) && !newer.some(({ id }) => sameId(id, part.id)),
  )
  return [...leftOut, ...newer.filter((part) => !isAmong(inUse, part))]
}
