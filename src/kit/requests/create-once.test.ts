import { AxiosError, type AxiosResponse } from 'axios'
import { expect, test, vi } from 'vitest'
import { createOnce } from './create-once'

const refusal = new AxiosError('422', '', undefined, null, { status: 422 } as AxiosResponse)

/** A back end whose answers get lost, with the road to it. */
function service() {
  const stored: { id: number; name: string }[] = []
  const line = { isDown: false }
  const create = vi.fn(async (name: string) => {
    if (name === 'taken') throw refusal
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

test('a record that is taken is left alone, and a later step that fails goes on with the new one', async () => {
  const { stored, find, add } = service()
  stored.push({ id: 0, name: 'taken' })
  await expect(add('taken')).rejects.toThrow('422')
  expect(await add('Asha')).toMatchObject({ isNew: true })
  find.mockClear()
  expect(await add('Asha')).toMatchObject({ record: { id: 2 }, isNew: false })
  expect(find).not.toHaveBeenCalled()
})
