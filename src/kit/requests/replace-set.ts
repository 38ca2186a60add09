import { wasRefused } from './lost-answers'
import { logFailure } from './log'

/**
 * Puts new lines in the place of a stored set that can only be deleted and inserted. When the new lines cannot be
 * stored, the former ones are put back before the failure is passed on.
 */
export async function replaceSet<Line>(
  former: readonly Line[],
  lines: readonly Line[],
  remove: () => Promise<unknown>,
  insert: (lines: readonly Line[]) => Promise<unknown>,
) {
  async function putBack(error: unknown) {
    // They may be stored although nobody said so.
    if (!wasRefused(error)) await remove()
    if (former.length) await insert(former)
  }

  await remove()
  try {
    await insert(lines)
  } catch (error) {
    await putBack(error).catch((error) => logFailure('Replace set', error))
    throw error
  }
}
