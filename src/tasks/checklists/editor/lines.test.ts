import { expect, test } from 'vitest'
import { settle } from '../../../../test/person'
import { useLines, type StoredLine } from './lines'

test('lines can be typed on while the list is read again, and an older list takes none away', async () => {
  const stored: StoredLine[] = []
  const reads: (() => void)[] = []
  const list = useLines({
    readsNew: true,
    read: () => {
      const asked = [...stored]
      return new Promise((resolve) => reads.push(() => resolve(asked)))
    },
    update: async ({ id, name }) =>
      Object.assign(
        stored.find((row) => row.id === id)!,
        { name },
      ),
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
  expect(list.state).toBe('read')
  const second = await add('Light')
  list.type(second, 'Lights')
  for (const answer of reads.reverse()) answer()
  await settle()
  expect(list.lines.map(({ name }) => name)).toEqual(['Doors', 'Lights'])
  expect(stored.map(({ name }) => name)).toEqual(['Doors', 'Lights'])
})
