/*
 * Drives the page that adds skills or competencies and compares what it shows with what the test
 * backend has stored. Each test opens its own client, acts through visible labels and waits for a
 * text, an address or a polled value before it judges the outcome. New rows are found by position,
 * after the number of rows that existed at the start.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { Person } from '../../../test/person'

/** The button that adds a row is also called "Add", so this one is found by its type. */
const save = () => document.querySelector<HTMLButtonElement>('[type="submit"]')!.click()

test('saves copied rows as new ones, and retries only the row that failed', async () => {
  const client = await openClient('/skills/add')
  const before = client.backend.rows('skills')
  await client.choose('Select Designation', 'Supervisor')
  await client.choose('Select Department', 'Service')
  await client.choose('Skills Copy From Designation', 'Technician')
  await client.see('Safety')

  // Fails a single request, as the second save succeeds without any reset. Controller wiring comes
  // first among the copied rows, so it fails while Work in the shaft is stored.
  client.fail('POST', 'tapi/skills')
  save()
  await client.see('1 of 2 rows are saved')
  expect(client.reads('Safety')).toBe(false)

  save()
  await client.at('/skillsgroup')
  const added = client.backend.rows('skills').slice(before.length)
  // The order shows the retry: Safety was stored by the first save and Technical by the second. A
  // third row would mean that Safety was sent twice.
  expect(added).toMatchObject([
    { designation_id: 4, skills_group: 'Safety', skills_name: 'Work in the shaft' },
    { designation_id: 4, skills_group: 'Technical', skills_name: 'Controller wiring' },
  ])
})

test('copying keeps the rows that the user has entered or changed', async () => {
  const client = await openClient('/skills/add')
  const names = () =>
    [...document.querySelectorAll<HTMLTextAreaElement>('.row-list textarea:not([aria-hidden])')].map(
      ({ value }) => value,
    )
  await client.fill('Add Skills', 'First aid')
  await client.choose('Skills Copy From Designation', 'Technician')
  await expect.poll(names).toEqual(['First aid', 'Controller wiring', 'Work in the shaft'])
  const [, wiring] = document.querySelectorAll<HTMLElement>('.row-list .line')
  await new Person(wiring!).fill('Add Skills', 'Wiring of all controllers')
  const own = ['First aid', 'Wiring of all controllers']
  // Choosing the same designation again removes its copied rows, except the one whose text was
  // changed. The third choice adds only Work in the shaft, because the changed row still counts as
  // Controller wiring.
  await client.choose('Skills Copy From Designation', 'Technician')
  await expect.poll(names).toEqual(own)
  await client.choose('Skills Copy From Designation', 'Technician')
  await expect.poll(names).toEqual([...own, 'Work in the shaft'])
})

test('saves a row once after a lost response, and asks before it adds a corrected one', async () => {
  const client = await openClient('/skills/add')
  const before = client.backend.rows('skills').length
  const names = () =>
    client.backend
      .rows('skills')
      .slice(before)
      .map(({ skills_name }) => skills_name)
  await client.choose('Select Designation', 'Supervisor')
  await client.choose('Select Department', 'Service')
  await client.choose('Skills group', 'Safety')
  await client.fill('Add Skills', 'First aid')
  // The backend stores First aid, but the page gets no answer and cannot know that.
  client.loseResponse('POST', 'tapi/skills')
  save()
  await client.see('This may not have been saved')
  await client.fill('Add Skills', 'Fire')
  // This save must write nothing. The text no longer matches the row that may be stored, so adding
  // it needs a further click.
  save()
  await client.see('Save again to add it as it is now')
  expect(names()).toEqual(['First aid'])

  client.loseResponse('POST', 'tapi/skills')
  save()
  await expect.poll(names).toEqual(['First aid', 'Fire'])
  // The row reaches the backend before the page has handled the lost response, so the next click
  // has to wait until the button stops loading.
  await expect.poll(() => document.querySelector('[type="submit"].v-btn--loading')).toBeNull()
  save()
  await client.at('/skillsgroup')
  expect(names()).toEqual(['First aid', 'Fire'])
})

test('adds competencies if the address says so, and nothing while a row is incomplete', async () => {
  const client = await openClient('/skills/add?type=Competencies')
  await client.see('Add Competencies')
  await client.choose('Competencies Copy From Designation', 'Supervisor')
  await client.see('Teamwork')
  // The second choice takes the copied rows away again, which leaves an incomplete row for the
  // save below.
  await client.choose('Competencies Copy From Designation', 'Supervisor')
  await client.missAfterwards('Teamwork')

  save()
  await client.see('required')
  expect(client.sent('POST', 'tapi/skills')).toHaveLength(0)
})
