import { expect, test, vi } from 'vitest'
import { createOnce } from './create-once'

/** A back end whose answers get lost, with the road to it. */
function service() {
  const stored: { id: number; name: string }[] = []
  const line = { isDown: false }
  const create = vi.fn(async (name: string) => {
    if (name === 'refused') throw new Error('422')
    stored.push({ id: stored.length + 1, name })
    if (line.isDown) throw new Error('lost')
    return stored.at(-1)!
  })
  const find = vi.fn(async (name: string) => {
    if (line.isDown) throw new Error('down')
    return stored.find((record) => record.name === name)
  })
  return { stored, line, create, find, add: createOnce(find, create) }
}

test('what was stored although nobody said so is not stored again, also under another name', async () => {
  const { stored, line, add } = service()
  line.isDown = true
  await expect(add('Asha')).rejects.toThrow('lost')
  await expect(add('Asha')).rejects.toThrow('down')
  line.isDown = false
  expect(await add('Asha Rao')).toEqual({ record: { id: 1, name: 'Asha' }, isNew: false })
  expect(stored).toHaveLength(1)
})

test('what was refused can be mended, and a later step that fails goes on with the new record', async () => {
  const { find, add } = service()
  await expect(add('refused')).rejects.toThrow('422')
  expect(await add('Asha')).toMatchObject({ isNew: true })
  find.mockClear()
  expect(await add('Asha')).toMatchObject({ record: { id: 1 }, isNew: false })
  expect(find).not.toHaveBeenCalled()
})
