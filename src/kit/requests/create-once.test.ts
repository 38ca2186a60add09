import { AxiosError, type AxiosResponse } from 'axios'
import { expect, test, vi } from 'vitest'
import { createOnce } from './create-once'

const refusal = new AxiosError('422', '', undefined, null, { status: 422 } as AxiosResponse)

interface Person {
  name: string
  city?: string
  created_by?: number
}

/** A back end whose answers get lost, with the road to it. */
function service() {
  const stored: (Person & { id: number })[] = []
  const line = { isDown: false, meanwhile: () => {} }
  const put = (person: Person) => stored[stored.push({ id: stored.length + 1, ...person }) - 1]!
  const answer = <T>(value: T) => {
    if (line.isDown) throw new Error('lost')
    return value
  }
  const find = vi.fn(async ({ name }: Person) => answer(stored.filter((record) => record.name === name)))
  const create = vi.fn(async (person: Person) => {
    if (person.name === 'taken') throw refusal
    const record = put(person)
    line.meanwhile()
    return answer(record)
  })
  const change = vi.fn(async ({ id }: { id: number }, person: Person) =>
    answer(Object.assign(stored[id - 1]!, person)),
  )
  return { stored, line, put, find, create, change, add: createOnce({ find, create, change }) }
}

test('what was stored although nobody said so is corrected, not stored again', async () => {
  const { stored, line, create, change, add } = service()
  const form = { name: 'Asha' }
  // Her namesake was there before and is somebody else.
  stored.push({ id: 1, name: 'Asha', city: 'Pune' })
  line.meanwhile = () => (line.isDown = true)
  await expect(add(form)).rejects.toThrow('lost')
  form.name = 'Asha Rao'
  await expect(add(form)).rejects.toThrow('lost')
  line.isDown = false
  expect(await add(form)).toMatchObject({ id: 2 })
  expect(stored.map(({ name }) => name)).toEqual(['Asha', 'Asha Rao'])

  // A later step of the form has failed, and its user saves again.
  await add(form)
  expect(change).toHaveBeenCalledTimes(1)
  line.isDown = true
  await expect(add({ name: 'Usha Rao' })).rejects.toThrow('lost')
  line.isDown = false
  await add(form)
  expect(stored[1]!.name).toBe('Asha Rao')
  expect(create).toHaveBeenCalledTimes(1)
})

test('a refusal leaves records of the same look alone', async () => {
  const { put, find, change, add } = service()
  put({ name: 'taken' })
  await expect(add({ name: 'taken' })).rejects.toThrow('422')
  expect(find).toHaveBeenCalledTimes(1)
  expect(await add({ name: 'Asha' })).toMatchObject({ id: 2 })
  expect(change).not.toHaveBeenCalled()
})

test('what a colleague stores at the same moment is not taken', async () => {
  const { line, put, add } = service()
  const lose = vi.fn(() => {
    put({ name: 'Asha', created_by: 8 })
    throw new Error('lost')
  })
  line.meanwhile = lose
  expect(await add({ name: 'Asha', created_by: 7 })).toMatchObject({ id: 1 })
  expect(lose).toHaveBeenCalledOnce()
})

test('a list that the caller has saves the question before the first try', async () => {
  const { line, put, find, create } = service()
  const known = [put({ name: 'Asha' })]
  const add = createOnce({ find, known: () => known, create })
  line.meanwhile = () => {
    expect(find).not.toHaveBeenCalled()
    throw new Error('lost')
  }
  expect(await add({ name: 'Asha' })).toMatchObject({ id: 2 })
})
