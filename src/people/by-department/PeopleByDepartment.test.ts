/*
 * Mounts the component over two refs that play the parent, so each update it emits comes back as
 * its next props. The chosen people are checked once after a department is added and once after
 * another is removed.
 */
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import PeopleByDepartment from './PeopleByDepartment.vue'

test('keeps the chosen people when a department is added, and drops those of a removed one', async () => {
  const { backend } = await openClient('/welcome')
  const { id: inactive } = backend.insert('department', { name: 'Old works', active: false, entity_id: 1 })
  const { id: farah, ...account } = backend.row('users', { name: 'Farah Khan' })
  // Reuses the id and the other fields of Farah Khan's account, so that an already chosen person
  // belongs to the inactive department.
  backend.insert('users', { ...account, id: farah, department_id: inactive })
  const user = (name: string) => backend.row('users', { name }).id
  const department = (name: string) => backend.row('department', { name }).id
  const departments = ref([department('Service'), inactive])
  const people = ref([user('Imran Sheikh'), user('Farah Khan')])
  const form = mount(PeopleByDepartment, () => ({
    departments: departments.value,
    people: people.value,
    'onUpdate:departments': (ids: number[]) => (departments.value = ids),
    'onUpdate:people': (ids: number[]) => (people.value = ids),
  }))
  await form.see('Imran Sheikh')
  await form.choose('Department', 'Accounts')
  await form.choose('Assign to', 'Meera Iyer')
  expect(people.value).toEqual(['Imran Sheikh', 'Farah Khan', 'Meera Iyer'].map(user))
  // Service is already chosen, so choosing it again removes it, and Imran Sheikh goes with it.
  await form.choose('Department', 'Service')
  // The list of departments does not contain the inactive one, so its people are kept.
  expect(people.value).toEqual(['Farah Khan', 'Meera Iyer'].map(user))
})
