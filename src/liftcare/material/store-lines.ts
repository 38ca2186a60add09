import { fingerprint } from '@/kit/forms/unsaved'
import { sendAll, sendEach } from '@/kit/requests/send-all'
import { TellingError, reasonOf } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'

interface StoredLine {
  id: Id
  /** Tells it from others. */
  key: string
  /** What the user is told of it, where it cannot be taken out. */
  name?: string
}

interface LineTable<Line> {
  /** What the back end holds. */
  read(): Promise<readonly StoredLine[]>
  keyOf(line: Line): string
  create(line: Line): Promise<unknown>
  /** Left out where a stored line stays as it is. */
  remove?(id: Id): Promise<unknown>
}

/**
 * Stores lines of a new record. After a failure the next call looks at what is there: it adds what is missing and takes
 * out what has been changed since, or says that it cannot.
 */
export function lineStore<Line>({ read, keyOf, create, remove }: LineTable<Line>) {
  /** The lines of the last try; one that says anything else now is a new one, whatever its key. */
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
      throw new TellingError(
        `Already saved, and can no longer be changed: ${left.map(({ name }) => name).join(', ')}. Enter the same details as before.`,
      )
    await sendEach(left, ({ id }) => remove!(id))
    tried = new Set(lines.map(fingerprint))
    const { failed } = await sendAll(missing, create)
    if (failed[0])
      throw new TellingError(
        `${failed.length} of ${lines.length} lines could not be saved. ${reasonOf(failed[0].error)}`,
      )
  }
}
