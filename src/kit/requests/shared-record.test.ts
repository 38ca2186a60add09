import { expect, test, vi } from 'vitest'
import { saveFailure } from './save-failure'
import { changeShared, sharedEntries, sharedForm } from './shared-record'

test('a record is read just before its write, and not written once that has become wrong', async () => {
  const ticket = { status: 'Open', comments: 'A' }
  const write = vi.fn(async (now: typeof ticket) => `${now.comments}B`)
  const change = () =>
    changeShared({
      read: async () => ticket,
      obstacle: ({ status }) =>
        status === 'Closed' && 'This ticket has been closed by somebody else meanwhile.',
      write,
    })
  expect(await change()).toBe('AB')
  ticket.status = 'Closed'
  const told = await change().catch((error) => saveFailure(error, 'Words of the screen'))
  expect(told).toBe('Not saved. This ticket has been closed by somebody else meanwhile.')
  expect(write).toHaveBeenCalledOnce()
})

const read = { text: 'Lamp', place: 'Hall', due: '1', people: [1, 2] }
const merger = () => sharedEntries(read, { text: 'the text', place: 'the place' })

test.each([
  ['nothing has changed', {}, {}, {}],
  ['each has changed something else', { text: 'Lift' }, { place: 'Roof' }, { text: 'Lift', place: 'Roof' }],
  ['both have changed it alike', { text: 'Lift' }, { text: 'Lift' }, { text: 'Lift' }],
  ['both have changed what follows from other fields', { due: '2' }, { due: '3' }, { due: '2' }],
  ['both have changed a list', { people: [2, 3] }, { people: [1, 2, 4] }, { people: [2, 4, 3] }],
])('%s', (_, mine, theirs, merged) => {
  expect(merger()({ ...read, ...mine }, { ...read, ...theirs })).toEqual({ ...read, ...merged })
})

test('what both have changed is told once, and then stands as it was entered last', () => {
  const merge = merger()
  const mine = { ...read, text: 'Lift' }
  const theirs = { ...read, text: 'Light', place: 'Roof' }
  expect(() => merge(mine, theirs)).toThrow('Somebody else has changed the text meanwhile.')
  expect(merge(mine, theirs)).toEqual({ ...mine, place: 'Roof' })
  expect(() =>
    sharedEntries(
      read,
      {},
      'other details',
    )({ ...read, due: '2', text: 'A' }, { ...read, due: '3', text: 'B' }),
  ).toThrow('Somebody else has changed other details meanwhile.')
})

test('what an earlier try has stored without an answer is nobody else’s', () => {
  const merge = merger()
  const first = { ...read, text: 'Lift', people: [1, 2, 3] }
  merge(first, read)
  expect(merge({ ...read, text: 'Lifts' }, { ...first, place: 'Roof' })).toEqual({
    ...read,
    text: 'Lifts',
    place: 'Roof',
  })
})

test('a form keeps what others change, and tells when they have inactivated its record', async () => {
  let stored: { text: string; place: string; active?: boolean } = {
    text: 'Lamp',
    place: 'Hall',
    active: true,
  }
  const formOf = ({ text, place }: typeof stored) => ({ text, place })
  const shared = sharedForm({ read: async () => stored, formOf, named: { text: 'the text' } })
  const form = await shared.open()
  const write = vi.fn(async (merged: typeof form) => void (stored = merged))

  stored = { ...stored, place: 'Roof' }
  await shared.change({ ...form, text: 'Lift' }, write)
  expect(stored).toEqual({ text: 'Lift', place: 'Roof' })

  stored = { ...stored, active: false }
  await expect(shared.change(form, write)).rejects.toThrow('This record has been inactivated meanwhile.')
  expect(write).toHaveBeenCalledOnce()
})
