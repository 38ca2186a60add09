import { logFailure } from '@/kit/requests/log'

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
  await remove()
  try {
    await insert(lines)
  } catch (error) {
    if (former.length) await insert(former).catch((error) => logFailure('Replace set', error))
    throw error
  }
}
