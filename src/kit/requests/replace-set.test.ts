/*
 * Runs `replaceSet` against a set held in memory and checks what is left in it after each kind of
 * failure. The errors without a response count as unclear, so the replacer deletes again before it
 * restores the old lines. Only the 403 proves that nothing was changed.
 */
import { AxiosError, type AxiosResponse } from 'axios'
import { expect, it } from 'vitest'
import { setReplacer } from './replace-set'

/** A saved set whose first inserts fail, as many as `failures` says. */
function storedSet(lines: string[], failures: number) {
  // `remove` assigns a new array, so tests must read `stored.lines` afresh through this object.
  const stored = { lines }
  const remove = async () => void (stored.lines = [])
  const insert = async (added: readonly string[]) => {
    // Throws before anything is added, so a failed insert leaves the set as it was.
    if (failures-- > 0) throw new Error('Refused')
    stored.lines.push(...added)
  }
  return { stored, remove, insert, ...setReplacer() }
}

it('restores the old lines if the new ones cannot be saved, and passes the error on', async () => {
  const { stored, remove, insert, replaceSet } = storedSet(['old'], 1)
  await expect(replaceSet(['old'], ['new'], remove, insert)).rejects.toThrow('Refused')
  expect(stored.lines).toEqual(['old'])
  await replaceSet(['old'], ['new'], remove, insert)
  expect(stored.lines).toEqual(['new'])
})

it('removes new lines that were saved without a response before it restores the old ones', async () => {
  const { stored, remove, insert, replaceSet } = storedSet(['old'], 0)
  let isLost = true
  const silent = async (lines: readonly string[]) => {
    await insert(lines)
    // The flag is cleared before the throw, so the insert that restores the old lines succeeds.
    // Without the second deletion, the set would end as "new", "old".
    if (isLost) throw ((isLost = false), new Error('Lost'))
  }
  await expect(replaceSet(['old'], ['new'], remove, silent)).rejects.toThrow('Lost')
  expect(stored.lines).toEqual(['old'])
})

it('inserts nothing if the server rejects the deletion of the old set', async () => {
  const { stored, insert, replaceSet, isEmptied } = storedSet(['old'], 0)
  const response = { status: 403 } as AxiosResponse
  const refused = () => Promise.reject(new AxiosError('Refused', '', undefined, undefined, response))
  await expect(replaceSet(['old'], ['new'], refused, insert)).rejects.toThrow('Refused')
  expect(stored.lines).toEqual(['old'])
  expect(isEmptied()).toBe(false)
})

it('restores lines that were deleted without a response, and reports them as gone until then', async () => {
  // The one failing insert is spent on restoring "old" in the first attempt, so the set stays
  // empty and `isEmptied` stays true.
  const { stored, remove, insert, replaceSet, isEmptied } = storedSet(['old'], 1)
  let lost = 1
  const silent = async () => {
    await remove()
    if (lost-- > 0) throw new Error('Lost')
  }
  await expect(replaceSet(['old'], ['new'], silent, insert)).rejects.toThrow('Lost')
  expect(isEmptied()).toBe(true)

  // The deletion loses its response again, but now the insert that restores the old lines works.
  lost = 1
  await expect(replaceSet(['old'], ['new'], silent, insert)).rejects.toThrow('Lost')
  expect(stored.lines).toEqual(['old'])
  expect(isEmptied()).toBe(false)
})
