/*
 * Checks the order in which headsFirst lets people become users.
 */
import { expect, test } from 'vitest'
import { headsFirst } from './create-users'

// In "3>2 2>1 1>9 4>9" no one has the id 9, so 1 and 4 come first, then 2, then 3.
test.each([
  { people: '1>0 2>0', groups: ['1 2'] },
  { people: '3>2 2>1 1>9 4>9', groups: ['1 4', '2', '3'] },
  { people: '1>2 2>1 3>0 4>1', groups: ['3', '1 2 4'] },
  { people: '5>5', groups: ['5'] },
])('creates users for $people in the groups $groups', ({ people, groups }) => {
  const items = people.split(' ').map((text) => {
    const [id = '', head = ''] = text.split('>')
    return { employee: { id: Number(id), reporting_to: head } }
  })
  const found = headsFirst(items).map((group) => group.map(({ employee }) => employee.id).join(' '))
  expect(found).toEqual(groups)
})
