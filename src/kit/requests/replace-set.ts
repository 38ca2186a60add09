import { wasRejected } from './rejections'
import { logFailure } from './log'

/**
 * Puts new lines in the place of a stored set that can only be deleted and inserted. When that fails, the former ones are
 * put back before the failure is passed on. A form makes its own and keeps it for another try.
 */
export function setReplacer() {
  let isEmptied = false

  async function replaceSet<Line>(
    former: readonly Line[],
    lines: readonly Line[],
    remove: () => Promise<unknown>,
    insert: (lines: readonly Line[]) => Promise<unknown>,
  ) {
    async function putBack(error: unknown) {
      // What has failed may be stored although nobody said so.
      if (!wasRejected(error)) await remove()
      if (former.length) await insert(former)
      isEmptied = false
    }

    const wasEmptied = isEmptied
    isEmptied = former.length > 0
    let isRemoved = false
    try {
      await remove()
      isRemoved = true
      await insert(lines)
      isEmptied = false
    } catch (error) {
      if (isRemoved || !wasRejected(error))
        await putBack(error).catch((error) => logFailure('Replace set', error))
      else isEmptied = wasEmptied
      throw error
    }
  }

  return {
    replaceSet,
    /** The former lines are gone, or may be, and no others are stored. */
    isEmptied: () => isEmptied,
  }
}
