/*
 * Checks what a filter sends when a long list is chosen completely, and when one entry is missing.
 */
import { expect, test } from 'vitest'
import { answerRequests } from '../../../test/client'
import { useFilterLevels } from './filter-levels'

test('asks for everyone instead of naming hundreds of people, but not if someone is left out', async () => {
  const people = Array.from({ length: 201 }, (_, place) => ({ id: place + 1 }))
  answerRequests(async (config) => ({
    data: { data: people },
    status: 200,
    statusText: '',
    headers: {},
    config,
  }))
  const level = { key: 'employee_id', label: 'Employee', none: 'no_employee_id', address: 'employee' }
  const filters = useFilterLevels([level])
  // `choose` compares the ids with the rows loaded so far, so the list has to arrive first.
  await expect.poll(() => filters.lists.employee_id!.rows.length).toBe(201)
  const ids = people.map(({ id }) => id)
  filters.choose('employee_id', ids)
  expect(filters.words).toEqual({ employee_id: 'no_employee_id' })
  // With 200 of 201 chosen, the ids are sent themselves again.
  filters.choose('employee_id', ids.slice(1))
  expect(filters.words).toEqual({ employee_id: ids.slice(1) })
})
