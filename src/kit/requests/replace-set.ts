import { wasRejected } from './rejections'
import { logFailure } from './log'

/**
 * Replaces a saved set that can only be deleted and inserted. If that fails, it restores the old lines and
 * then passes the error on. Each form needs its own replacer, and keeps it for the next attempt.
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
      // The failed request may have been saved, because its response may have been lost.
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
    /** Whether the old lines are gone, or may be, while no others have been saved. */
    isEmptied: () => isEmptied,
  }
}
