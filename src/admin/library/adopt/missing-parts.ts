import { textsOf, type Texts } from '@/kit/requests/row-writer'
import { sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import type { StoredPart } from '../tasks/parts'

/** A task or subtask of the tenant. Copies hold the id of their template. */
export interface OwnPart extends Texts {
  id: Id
  active?: unknown
  task_template_id?: Id | null
  subtask_template_id?: Id | null
}

type Origin = 'task_template_id' | 'subtask_template_id'

/** Whether the tenant's part was copied from this one. Without a template id, the texts are compared. */
const isCopy = (row: OwnPart, part: StoredPart, origin: Origin) =>
  origin in row ? sameId(row[origin], part.id) : textsOf(row) === textsOf(part)

/** Returns a function that finds the tenant's active copy of the template part with the given id. */
export const copyFinder =
  (own: readonly OwnPart[], all: readonly StoredPart[] | null, origin: Origin) => (id: Id) => {
    const part = all?.find((one) => sameId(one.id, id))
    return part && own.find((row) => !isOff(row.active) && isCopy(row, part, origin))?.id
  }

interface Template<Part> {
  /** The parts that the server reports as new. */
  newer: readonly Part[]
  /** All active parts of the template. */
  all: readonly Part[]
}

/**
 * Returns the parts of a template that the tenant lacks: new ones, and those that an interrupted update left
 * out. The server may not report parts left out, because every copied row holds the highest template id.
 * Parts that the tenant has deleted are not added again.
 */
export function missingParts<Part extends StoredPart>(
  { newer, all }: Template<Part>,
  own: readonly OwnPart[],
  origin: Origin,
): Part[] {
  const isAmong = (rows: readonly OwnPart[], part: Part) => rows.some((row) => isCopy(row, part, origin))
  // The server may report parts that the tenant has deleted as new. Without a template id, an equal text does not
  // prove that: it may also belong to a copy that a cancelled update has removed.
  const copied = own.filter((row) => !isOff(row.active) || row[origin])
  // Older copies may have no template id and a new name. So only parts after the first known template are
  // certainly missing.
  const named = own.flatMap((row) => Number(row[origin]) || [])
  const first = named.length < own.length ? Math.min(...named) : 0
  const leftOut = all.filter(
    (part) => Number(part.id) > first && !isAmong(own, part) && !newer.some(({ id }) => sameId(id, part.id)),
  )
  return [...leftOut, ...newer.filter((part) => !isAmong(copied, part))]
}
