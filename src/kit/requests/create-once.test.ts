/*
 * Tests that one record is created despite lost responses, using a small in-memory server. Its
 * `create` and `change` save first and answer afterwards, so a failure can leave a record behind,
 * as with a real lost response. Tests steer this through `line`: `isDown` makes answers fail, and
 * `onCreate` runs between saving and answering. They then compare the stored records with the
 * calls made.
 */
import { AxiosError, type AxiosResponse } from 'axios'
import { expect, test, vi } from 'vitest'
import { createOnce } from './create-once'

const refusal = new AxiosError('422', '', undefined, null, { status: 422 } as AxiosResponse)

interface Person {
  name: string
  city?: string
  created_by?: number
}

const lost = new AxiosError('lost', AxiosError.ERR_NETWORK)

/** A server whose responses can get lost, and a screen that knows the records that existed before. */
function service(...listed: Person[]) {
  const stored: (Person & { id: number })[] = listed.map((person, index) => ({ id: index + 1, ...person }))
  // A copy, so records added later do not count as known before the first attempt.
  const before = [...stored]
  const line = { isDown: false, onCreate: () => {} }
  // `push` returns the new length, so one less is the index of the added record. Ids start at 1
  // and follow the order of creation.
  const put = (person: Person) => stored[stored.push({ id: stored.length + 1, ...person }) - 1]!
  const answer = <T>(value: T) => {
    if (line.isDown) throw lost
    return value
  }
  const find = vi.fn(async ({ name }: Person) => answer(stored.filter((record) => record.name === name)))
  const create = vi.fn(async (person: Person) => {
    // Refused before anything is stored, unlike a lost response.
    if (person.name === 'taken') throw refusal
    const record = put(person)
    line.onCreate()
    return answer(record)
  })
  const change = vi.fn(async ({ id }: { id: number }, person: Person) =>
    answer(Object.assign(stored[id - 1]!, person)),
  )
  const add = createOnce({ find, known: () => before, create, change })
  return { stored, line, put, find, create, change, add }
}

test('corrects a record that was saved without a response, instead of creating another one', async () => {
  // Another person with the same name, who existed before.
  const { stored, line, create, change, add } = service({ name: 'Asha', city: 'Pune' })
  const form = { name: 'Asha' }
  // The connection stays down after the record is stored, so the search that follows at once fails
  // as well.
  line.onCreate = () => (line.isDown = true)
  await expect(add(form)).rejects.toThrow('lost')
  form.name = 'Asha Rao'
  await expect(add(form)).rejects.toThrow('lost')
  line.isDown = false
  // The search for "Asha" finds ids 1 and 2. Id 1 was known before, so id 2 is taken and then
  // changed to "Asha Rao".
  expect(await add(form)).toMatchObject({ id: 2 })
  expect(stored.map(({ name }) => name)).toEqual(['Asha', 'Asha Rao'])

  // A later step of the form has failed, and the user saves again.
  await add(form)
  expect(change).toHaveBeenCalledTimes(1)
  line.isDown = true
  await expect(add({ name: 'Usha Rao' })).rejects.toThrow('lost')
  line.isDown = false
  // The lost change did reach the server, so the record now says "Usha Rao". As its content is
  // uncertain, the old name is sent again although it was the last one confirmed.
  await add(form)
  expect(stored[1]!.name).toBe('Asha Rao')
  expect(create).toHaveBeenCalledTimes(1)
})

test('does not search before the first attempt, nor after a rejection', async () => {
  const { find, change, add } = service({ name: 'taken' })
  await expect(add({ name: 'taken' })).rejects.toThrow('422')
  expect(await add({ name: 'Asha' })).toMatchObject({ id: 2 })
  expect(find).not.toHaveBeenCalled()
  expect(change).not.toHaveBeenCalled()
})

test('does not use a record that a colleague created at the same moment', async () => {
  const { line, put, add } = service()
  const lose = vi.fn(() => {
    // The colleague's record gets id 2, the newest. Without the comparison of `created_by`, it
    // would be chosen over id 1.
    put({ name: 'Asha', created_by: 8 })
    throw lost
  })
  line.onCreate = lose
  // Only the response to `create` is lost. The search works, so the same call still returns the
  // record.
  expect(await add({ name: 'Asha', created_by: 7 })).toMatchObject({ id: 1 })
  expect(lose).toHaveBeenCalledOnce()
})

test('sends the record again if the server rejects the search', async () => {
  const { stored, line, find, add } = service()
  find.mockRejectedValue(refusal)
  line.onCreate = () => (line.isDown = true)
  await expect(add({ name: 'Asha' })).rejects.toThrow('lost')
  line.isDown = false
  line.onCreate = () => {}
  await add({ name: 'Asha' })
  // The rejected search yields no record, so the second call creates the person again.
  expect(stored).toHaveLength(2)
})

test('asks before sending a record again if no list can show whether it was saved', async () => {
  const { stored, line, create } = service()
  const add = createOnce({ find: () => Promise.resolve(undefined), create })
  line.onCreate = () => {
    // Resets itself, so that only the first response is lost.
    line.onCreate = () => {}
    throw lost
  }
  await expect(add({ name: 'Asha' })).rejects.toThrow('no list shows whether it was')
  expect(stored).toHaveLength(1)
  // The error has ended the first attempt, so this call sends the record without another search.
  await add({ name: 'Asha' })
  expect(stored).toHaveLength(2)
})

test.each([
  ['without a list', undefined],
  ['while the list has not been read', () => undefined],
])('leaves a similar record alone until the user has checked it: %s', async (_, known) => {
  const { stored, line, find, create, change } = service({ name: 'Asha' })
  const add = createOnce({ find, known, create, change })
  line.onCreate = () => {
    line.onCreate = () => {}
    throw lost
  }
  await expect(add({ name: 'Asha' })).rejects.toThrow('there is a record like this one')
  expect(stored).toHaveLength(2)
  // Ids 1 and 2 both looked alike and neither was picked. Saving again counts as the user's
  // answer, and creates id 3.
  expect(await add({ name: 'Asha' })).toMatchObject({ id: 3 })
  expect(change).not.toHaveBeenCalled()
})
