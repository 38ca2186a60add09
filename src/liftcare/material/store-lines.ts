import { sendAll } from '@/kit/requests/requests'
import { TellingError, reasonOf } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'

interface LineTable<Line> {
  /** What the back end holds: each line with what tells it from others. */
  read(): Promise<readonly { id: Id; key: string }[]>
  keyOf(line: Line): string
  create(line: Line): Promise<unknown>
  remove?(id: Id): Promise<unknown>
}

/**
 * Stores lines of a new record. After a failure the next call looks at what is there: it adds what is missing and takes
 * out what has been changed since.
 */
export function lineStore<Line>({ read, keyOf, create, remove }: LineTable<Line>) {
  let hasTried = false

  return async function store(lines: readonly Line[]) {
    const left = hasTried ? [...(await read())] : []
    hasTried = true
    const missing = lines.filter((line) => {
      const place = left.findIndex(({ key }) => key === keyOf(line))
      if (place < 0) return true
      left.splice(place, 1)
      return false
    })
    const removed = remove ? await sendAll(left, ({ id }) => remove(id)) : { failed: [] }
    const added = await sendAll(missing, create)
    const failed = [...removed.failed, ...added.failed]
    if (failed.length)
      throw new TellingError(
        `${failed.length} of ${lines.length} lines could not be stored. ${reasonOf(failed[0]!.error)}`,
      )
  }
}
