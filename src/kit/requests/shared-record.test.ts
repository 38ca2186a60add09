/*
 * Follows a save from the copy on the screen, through a fresh look at the stored record, to what
 * is finally written. The first tests cover changeShared and stillListed, where a failed look
 * falls back to the held copy but a FinalError stops the save. The middle ones call the merge
 * function of sharedEntries directly; it remembers the last attempt and the conflicts it has
 * reported, so the order of calls on one merger matters. The last joins both parts through
 * sharedForm.
 */
import { AxiosError, type AxiosResponse } from 'axios'
import { expect, test, vi } from 'vitest'
import { saveFailure } from './save-failure'
import { changeShared, sharedEntries, sharedForm, stillListed } from './shared-record'

test('adds to what others have saved, and stops if the change is no longer possible', async () => {
  const held = { status: 'Open', comments: 'A', place: 'Hall' }
  // There is no place here, so "Hall" must come from held, while the newer comments "AB" replace
  // "A".
  const seen = { status: 'Open', comments: 'AB' }
  const write = vi.fn(async ({ comments, place }: typeof held) => `${comments}C in the ${place}`)
  const change = () =>
    changeShared({
      held,
      look: async () => seen,
      obstacle: ({ status }) => status === 'Closed' && 'This ticket has been closed in the meantime.',
      write,
    })
  expect(await change()).toBe('ABC in the Hall')
  seen.status = 'Closed'
  const message = await change().catch((error) => saveFailure(error, 'Words of the screen'))
  expect(message).toBe('Not saved. This ticket has been closed in the meantime.')
  expect(write).toHaveBeenCalledOnce()
})

test.each([
  ['fails', () => Promise.reject(new Error('404'))],
  ['returns nothing', async () => null],
  ['returns no fields', async () => ({})],
  ['is not possible', undefined],
])('saves even if reloading the record %s', async (_, look) => {
  // A rejection is caught, null and an empty object add nothing, and a missing look is skipped, so
  // write receives the values of held in each case.
  const held = { text: 'Lamp' }
  expect(await changeShared({ held, look, write: async (now) => now })).toEqual(held)
})

test('stops only if the record has gone from the list that contained it', async () => {
  const rows = [{ id: 7, text: 'Lamp' }]
  const change = (list: () => Promise<typeof rows>) =>
    changeShared({
      held: rows[0]!,
      look: () => stillListed(list, { id: 7 }, 'Someone else has done this already.'),
      write: async ({ text }) => text,
    })
  expect(await change(async () => [{ id: 7, text: 'Lift' }])).toBe('Lift')
  expect(await change(() => Promise.reject(new Error('404')))).toBe('Lamp')
  // What counts is the status of the response. The plain Error with the text "404" above is an
  // ordinary failed reload and keeps "Lamp", but this one means that the list is empty.
  const missing = new AxiosError('missing', '', undefined, null, { status: 404 } as AxiosResponse)
  for (const list of [async () => [], () => Promise.reject(missing)])
    await expect(change(list)).rejects.toThrow('Someone else has done this already.')
})

const read = { text: 'Lamp', place: 'Hall', due: '1', people: [1, 2] }
/**
 * Only text and place have a name, and no common name is given for the rest. A conflict in due or
 * people is therefore settled without a message.
 */
const merger = () => sharedEntries(read, { text: 'the text', place: 'the place' })

test.each([
  ['nothing has changed', {}, {}, {}],
  [
    'each has changed a different field',
    { text: 'Lift' },
    { place: 'Roof' },
    { text: 'Lift', place: 'Roof' },
  ],
  ['both have made the same change', { text: 'Lift' }, { text: 'Lift' }, { text: 'Lift' }],
  ['both have changed a field without a name', { due: '2' }, { due: '3' }, { due: '2' }],
  ['both have changed a list', { people: [2, 3] }, { people: [1, 2, 4] }, { people: [2, 4, 3] }],
])('merges two versions of a form: %s', (_, mine, theirs, merged) => {
  expect(merger()({ ...read, ...mine }, { ...read, ...theirs })).toEqual({ ...read, ...merged })
})

test('a number that the server writes differently is no change by someone else', () => {
  const merge = sharedEntries({ amount: '240000', rows: [{ id: 1, rate: '5' }] }, {}, 'some details')
  const first = { amount: '250000', rows: [{ id: 1, rate: '5.5' }] }
  // This call makes 250000 the last attempt. Without it, the stored "250000.0" below would differ
  // from the original 240000 and be reported as someone else's change.
  merge(first, { amount: '240000', rows: [{ id: 1, rate: '5' }] })
  const written = { amount: '250000.0', rows: [{ id: 1, rate: '5.50' }] }
  const second = { amount: '260000', rows: [{ id: 1, rate: '6' }] }
  expect(merge(second, written)).toEqual(second)
  const reverted = { amount: '240000', rows: [{ id: 1, rate: '5' }] }
  // The user returns to the original 240000 after trying 260000. The stored 260000.0 matches that
  // attempt, so it must not win over the reverted value.
  expect(merge(reverted, { amount: '260000.0', rows: [{ id: 1, rate: '6.0' }] })).toEqual(reverted)
})

test("reports once what both have changed, and then keeps the user's version", () => {
  const merge = merger()
  const mine = { ...read, text: 'Lift' }
  const theirs = { ...read, text: 'Light', place: 'Roof' }
  expect(() => merge(mine, theirs)).toThrow('Someone else has changed the text in the meantime.')
  // The first call threw, but it also took "Light" as the new starting point for text. Now only
  // the user differs from it, so "Lift" wins, and the undisputed "Roof" is still merged in.
  expect(merge(mine, theirs)).toEqual({ ...mine, place: 'Roof' })
  // Both due and text are in conflict here but share one common name, which the message gives just
  // once.
  expect(() =>
    sharedEntries(
      read,
      {},
      'other details',
    )({ ...read, due: '2', text: 'A' }, { ...read, due: '3', text: 'B' }),
  ).toThrow('Someone else has changed other details in the meantime.')
})

const row = (name: string, count = 1) => ({ name, count })
const [lamp, lift] = [row('Lamp'), row('Lift')]

test.each([
  [
    'each has changed a different row',
    [lamp, lift],
    [lamp, row('Lift', 2)],
    [row('Lamp', 3), lift, row('Hall')],
    [row('Lamp', 3), row('Lift', 2), row('Hall')],
  ],
  [
    'one has changed a row, the other has removed another',
    [lamp, lift],
    [row('Lamp', 2), lift],
    [lamp],
    [row('Lamp', 2)],
  ],
  ['each has filled in the first row of an empty list', [{ name: '' }], [lamp], [lift], [lift, lamp]],
])('merges the lists of two people: %s', (_, rows, mine, theirs, merged) => {
  expect(sharedEntries({ rows }, {}, 'the rows')({ rows: mine }, { rows: theirs }).rows).toEqual(merged)
})

test("reports once a row that both have changed, and then keeps the user's version", () => {
  const merge = sharedEntries({ rows: [lamp, lift] }, { rows: 'the rows' })
  const save = () => merge({ rows: [row('Lamp', 2), lift] }, { rows: [row('Lamp', 3), lift, row('Hall')] })
  expect(save).toThrow('Someone else has changed the rows in the meantime.')
  // Replacing their version concerns only the disputed row: Lamp keeps the user's count of 2, and
  // the Hall row that they added stays.
  expect(save().rows).toEqual([row('Lamp', 2), lift, row('Hall')])
})

test('does not report what an earlier attempt has saved without a response', () => {
  const merge = merger()
  const first = { ...read, text: 'Lift', people: [1, 2, 3] }
  // Stands for a save whose response was lost: the merge remembers the attempt. When "Lift" and
  // person 3 turn up as stored values, they count as the user's own, so "Lifts" and the list
  // without 3 replace them silently.
  merge(first, read)
  expect(merge({ ...read, text: 'Lifts' }, { ...first, place: 'Roof' })).toEqual({
    ...read,
    text: 'Lifts',
    place: 'Roof',
  })
})

test('keeps what others have changed, and stops if they have inactivated the record', async () => {
  let stored: { text: string; place: string; active?: boolean } = {
    text: 'Lamp',
    place: 'Hall',
    active: true,
  }
  const formOf = ({ text, place }: typeof stored) => ({ text, place })
  const shared = sharedForm({ read: async () => stored, formOf, named: { text: 'the text' } })
  const form = await shared.open()
  // Stores only what formOf returned, so active is gone after the first save. The check for
  // inactivation still works, because it compares with the record as it was opened.
  const write = vi.fn(async (merged: typeof form) => void (stored = merged))

  stored = { ...stored, place: 'Roof' }
  await shared.change({ ...form, text: 'Lift' }, write)
  expect(stored).toEqual({ text: 'Lift', place: 'Roof' })

  stored = { ...stored, active: false }
  await expect(shared.change(form, write)).rejects.toThrow(
    'This record has been inactivated in the meantime.',
  )
  expect(write).toHaveBeenCalledOnce()
})
