import { fingerprint } from '@/kit/forms/unsaved'
import { sendAll, sendEach } from '@/kit/requests/send-all'
import { ExplainedError, reasonOf } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'

interface StoredLine {
  id: Id
  /** Identifies the line. */
  key: string
  /** The name of the line in messages, if it cannot be removed. */
  name?: string
}

interface LineTable<Line> {
  /** Loads the saved lines. */
  read(): Promise<readonly StoredLine[]>
  keyOf(line: Line): string
  create(line: Line): Promise<unknown>
  /** Left out if saved lines cannot be removed. */
  remove?(id: Id): Promise<unknown>
}

/**
 * Returns a function that saves the lines of a new record. After a failure, a retry adds the missing lines
 * and removes those that have changed, or throws if they cannot be removed.
 */
export function lineStore<Line>({ read, keyOf, create, remove }: LineTable<Line>) {
  /** The lines of the last attempt. A line with any change counts as new, even if its key is the same. */
  let tried: Set<string> | undefined

  return async function store(lines: readonly Line[]) {
    const left = tried ? [...(await read())] : []
    const missing = lines.filter((line) => {
      const place = tried?.has(fingerprint(line)) ? left.findIndex(({ key }) => key === keyOf(line)) : -1
      if (place < 0) return true
      left.splice(place, 1)
      return false
    })
    if (!remove && left.length)
      throw new ExplainedError(
        `Already saved, and can no longer be changed: ${left.map(({ name }) => name).join(', ')}. Enter the same details as before.`,
      )
    await sendEach(left, ({ id }) => remove!(id))
    tried = new Set(lines.map(fingerprint))
    const { failed } = await sendAll(missing, create)
    if (failed[0])
      throw new ExplainedError(
        `${failed.length} of ${lines.length} lines could not be saved. ${reasonOf(failed[0].error)}`,
      )
  }
}
