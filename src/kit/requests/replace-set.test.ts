import { AxiosError, type AxiosResponse } from 'axios'
import { expect, it } from 'vitest'
import { setReplacer } from './replace-set'

/** A stored set whose inserts fail as often as told. */
function storedSet(lines: string[], failures: number) {
  const stored = { lines }
  const remove = async () => void (stored.lines = [])
  const insert = async (added: readonly string[]) => {
    if (failures-- > 0) throw new Error('Refused')
    stored.lines.push(...added)
  }
  return { stored, remove, insert, ...setReplacer() }
}

it('puts the former lines back when the new ones cannot be stored, and says so', async () => {
  const { stored, remove, insert, replaceSet } = storedSet(['old'], 1)
  await expect(replaceSet(['old'], ['new'], remove, insert)).rejects.toThrow('Refused')
  expect(stored.lines).toEqual(['old'])
  await replaceSet(['old'], ['new'], remove, insert)
  expect(stored.lines).toEqual(['new'])
})

it('leaves no lines beside the former ones that were stored without an answer', async () => {
  const { stored, remove, insert, replaceSet } = storedSet(['old'], 0)
  let isLost = true
  const silent = async (lines: readonly string[]) => {
    await insert(lines)
    if (isLost) throw ((isLost = false), new Error('Lost'))
  }
  await expect(replaceSet(['old'], ['new'], remove, silent)).rejects.toThrow('Lost')
  expect(stored.lines).toEqual(['old'])
})

it('inserts nothing when the back end refuses to remove the old set', async () => {
  const { stored, insert, replaceSet, isEmptied } = storedSet(['old'], 0)
  const response = { status: 403 } as AxiosResponse
  const refused = () => Promise.reject(new AxiosError('Refused', '', undefined, undefined, response))
  await expect(replaceSet(['old'], ['new'], refused, insert)).rejects.toThrow('Refused')
  expect(stored.lines).toEqual(['old'])
  expect(isEmptied()).toBe(false)
})

it('puts the former lines back when they are gone although no answer said so, and tells until then', async () => {
  const { stored, remove, insert, replaceSet, isEmptied } = storedSet(['old'], 1)
  let lost = 1
  const silent = async () => {
    await remove()
    if (lost-- > 0) throw new Error('Lost')
  }
  await expect(replaceSet(['old'], ['new'], silent, insert)).rejects.toThrow('Lost')
  expect(isEmptied()).toBe(true)

  lost = 1
  await expect(replaceSet(['old'], ['new'], silent, insert)).rejects.toThrow('Lost')
  expect(stored.lines).toEqual(['old'])
  expect(isEmptied()).toBe(false)
})
