/*
 * Runs useLines against tables held in memory and checks which lines remain, in which order, and
 * what is written. Several tables return promises that the test resolves itself, so it decides
 * when a response arrives and whether an older one comes last. Saves are therefore often started
 * without awaiting them, since they can't finish before that answer. Between such steps, settle
 * gives the pending work time to advance.
 */
import { expect, test } from 'vitest'
import { settle } from '../../../../test/person'
import { useLines, type StoredLine } from './lines'

test('keeps lines editable while the list is reloaded, and loses none to an older response', async () => {
  const stored: StoredLine[] = []
  const reads: (() => void)[] = []
  const list = useLines({
    readsNew: true,
    read: () => {
      // Copied when the request is made, so a late answer lacks the lines created since.
      const asked = [...stored]
      return new Promise((resolve) => reads.push(() => resolve(asked)))
    },
    update: async ({ id, name }) =>
      Object.assign(
        stored.find((row) => row.id === id)!,
        { name },
      ),
    // The new length returned by push equals the id just given: the first line gets 1, the second
    // 2.
    create: async ({ name }) => stored.push({ id: stored.length + 1, name }),
  })
  list.begin()

  const add = async (name: string) => {
    const line = list.add()
    list.type(line, name)
    void list.save(line)
    await settle()
    return line
  }
  await add('Doors')
  // The reload after creating a line is still unanswered here, but it must not set the state back
  // to reading.
  expect(list.state).toBe('read')
  const second = await add('Light')
  list.type(second, 'Lights')
  // The newer response, with both lines, arrives first. The older one knows only Doors and must
  // not remove the second line.
  for (const answer of reads.reverse()) answer()
  await settle()
  expect(list.lines.map(({ name }) => name)).toEqual(['Doors', 'Lights'])
  expect(stored.map(({ name }) => name)).toEqual(['Doors', 'Lights'])
})

test('places a line typed while the list is loading below the loaded ones', async () => {
  let answer!: (rows: StoredLine[]) => void
  const places: number[] = []
  const list = useLines({
    read: () => new Promise((resolve) => (answer = resolve)),
    update: async () => {},
    // The first push returns 1, so the new line gets id 2 and does not clash with the loaded line,
    // whose id is 1.
    create: async (_, place) => places.push(place) + 1,
  })
  const typed = list.add()
  void list.read()
  list.type(typed, 'Lights')
  void list.save(typed)
  await settle()
  answer([{ id: 1, name: 'Doors', display_order: 1 }])
  await settle()
  expect(list.lines.map(({ name }) => name)).toEqual(['Doors', 'Lights'])
  expect(places).toEqual([2])
})

test('does not save a line that was removed in the meantime', async () => {
  let tellReady!: () => void
  const ready = new Promise<void>((resolve) => (tellReady = resolve))
  const created: string[] = []
  let answer!: (id: number) => void
  const list = useLines({
    ready: () => ready,
    read: async () => [],
    update: async () => {},
    create: ({ name }) => {
      created.push(name)
      return new Promise((resolve) => (answer = resolve))
    },
  })
  const [early, late] = ['Early', 'Late'].map((name) => {
    const line = list.add()
    list.type(line, name)
    void list.save(line)
    return line
  })
  // Its save still waits for the table to be ready, so nothing has been sent and the line can go
  // at once.
  expect(await list.dropNew(early!)).toBe(true)
  tellReady()
  await settle()
  expect(created).toEqual(['Late'])

  // Not awaited yet, because dropNew waits for the running request, which ends only with the
  // answer below.
  const isDropped = list.dropNew(late!)
  answer(7)
  expect(await isDropped).toBe(false)
  expect(late!.id).toBe(7)
})

test('saves a new order with the names that others have corrected, and restores no deleted line', async () => {
  let stored: StoredLine[] = ['Doors', 'Lihgts', 'Keys', 'Safe'].map((name, place) => ({
    id: place + 1,
    name,
    display_order: place + 1,
  }))
  const reads: (() => void)[] = []
  const updates: [string, number][] = []
  const list = useLines({
    read: () => {
      // A deep copy keeps later changes to the stored rows out of a response that is still
      // pending.
      const rows = structuredClone(stored)
      return new Promise((resolve) => reads.push(() => resolve(rows)))
    },
    update: async ({ name }, place) => updates.push([name, place]),
    create: async () => 0,
  })
  void list.read()
  reads.shift()!()
  await settle()

  stored[1]!.name = 'Lights'
  list.arrange(list.lines.toReversed())
  void list.saveOrder()
  // The pending response was copied before this deletion and still contains Keys, which must not
  // come back.
  stored = stored.filter(({ id }) => id !== 3)
  list.drop(3)
  expect(list.unsaved.map(({ id }) => id)).toEqual([4, 2, 1])
  for (const answer of reads.reverse()) answer()
  await settle()
  expect(updates).toEqual([
    ['Safe', 1],
    ['Lights', 2],
    ['Doors', 3],
  ])
  expect(list.lines.map(({ name }) => name)).toEqual(['Safe', 'Lights', 'Doors'])
  expect(list.unsaved).toEqual([])

  // An empty response leaves the three lines in place, so their updates follow the earlier three,
  // which makes six.
  stored = []
  void list.saveOrder()
  reads.at(-1)!()
  await settle()
  expect(updates).toHaveLength(6)
})

test('closes gaps in the order without restoring names that others have corrected', async () => {
  const stored: StoredLine[] = ['Doors', 'Lihgts', 'Keys'].map((name, place) => ({
    id: place + 1,
    name,
    display_order: 2 * place + 1,
  }))
  const list = useLines({
    read: async () => structuredClone(stored),
    update: async ({ id, name }, place) =>
      Object.assign(
        stored.find((row) => row.id === id)!,
        { name, display_order: place },
      ),
    create: async () => 0,
  })
  await list.read()
  stored[1]!.name = 'Lights'
  list.type(list.lines[0]!, 'Doors and gates')
  // Saving the first line finds the other two displaced and reloads the names before moving them,
  // so Lights is written instead of the outdated Lihgts.
  await list.save(list.lines[0]!)
  await settle()
  expect(stored.map(({ name, display_order }) => [name, display_order])).toEqual([
    ['Doors and gates', 1],
    ['Lights', 2],
    ['Keys', 3],
  ])
})
