/*
 * Sends requests to a complete backend and checks the answers, and often the stored rows as well.
 * Tests that look at stored rows create their own backend and hand it to `signIn`, so that both
 * work on the same data. The tests of list queries share one backend and one log instead. Expected
 * names and ids such as Goa or Asha Rao come from the sample data, so changing that data can break
 * tests here.
 */
import { describe, expect, test } from 'vitest'
import { createBackend, type Row } from '../backend'
import { removeRow } from './write'
import { findTable } from '../tables'
import { callOf, signIn } from '../testing'

const names = (rows: unknown) => (rows as Row[]).map(({ name }) => name)

describe('plain table calls', () => {
  test('add, change and inactivate a record', async () => {
    const backend = createBackend()
    const call = await signIn('Administrator', 'acme', backend)

    // The text '1' under `entity` has to arrive as the number 1 in `entity_id`. The creator is the
    // user who is signed in, 1, and not the 7 that the body claims.
    const added = await call('POST', '/tapi/region', { region: { name: 'Bihar', entity: '1' }, from_user: 7 })
    const { id } = added.body.data as Row
    const stored = () => backend.rows('region').find((row) => row.id === id)
    expect(stored()).toMatchObject({ name: 'Bihar', entity_id: 1, active: true, created_by: 1 })

    const changed = await call('PUT', `/tapi/region/${id}`, { region: { name: 'Sikkim' } })
    // The answer has fewer fields than the stored row, which must keep its entity although the
    // change did not send one.
    expect(changed.body.data).toEqual({ id, name: 'Sikkim', active: true })
    expect(stored()).toMatchObject({ name: 'Sikkim', entity_id: 1 })

    await call('PUT', `/tapi/region/${id}/inactivate`, {})
    // An inactive record stays in the table and can still be listed. This expects that no region
    // of the sample data is inactive.
    expect(names((await call('GET', '/tapi/region?active=false')).body.data)).toEqual(['Sikkim'])
    expect((await call('DELETE', `/tapi/region/${id}`)).status).toBe(404)
  })

  test('assign a record of all entities to a single one if that is sent', async () => {
    const backend = createBackend()
    const call = await signIn('Administrator', 'acme', backend)
    // Null stands for all entities here, so the change below has to replace it and not just keep
    // what is stored.
    const { id } = backend.insert('scenarios', { name: 'Late', entity_id: null })
    await call('PUT', `/tapi/scenarios/${id}`, { scenarios: { name: 'Too late', entity_id: 1 } })
    const stored = backend.rows('scenarios').find((row) => row.id === id)
    expect(stored).toMatchObject({ name: 'Too late', entity_id: 1 })
  })

  // The second and third columns are the status with and without proposed calls. A 404 in both
  // means that the call is not served at all, and a 200 in both that it does not depend on the
  // option.
  test.each([
    ['GET region', 200, 200],
    ['GET branch/1', 200, 404],
    ['GET approval_process?transaction_type=Lift&transaction_type_id=1', 200, 404],
    ['GET price_mstr', 404, 404],
    ['PUT users/1/inactivate', 404, 404],
  ])('%s returns %i, and %i without the proposed calls', async (address, ...expected) => {
    const [method = '', url] = address.split(' ')
    // The option is fixed when a backend is created, so each of the two runs needs its own.
    const answers = [true, false].map(async (withProposals) => {
      const call = await signIn('Administrator', 'acme', createBackend({ withProposals }))
      return (await call(method, `/tapi/${url}`)).status
    })
    expect(await Promise.all(answers)).toEqual(expected)
  })

  test('reject a record under the wrong key', async () => {
    const call = await signIn('Administrator')
    // The key is `regions`, but the record is expected under `region`. The answer is an error, not
    // an empty record.
    const answer = await call('POST', '/tapi/region', { regions: { name: 'Bihar' } })
    expect(answer.status).toBe(422)
  })

  test('return the newest records first in a paged list', async () => {
    const backend = createBackend()
    const call = await signIn('Administrator', 'acme', backend)
    const first = async () => names((await call('GET', '/tapi/getUser_by_pagination?page=1')).body.data)[0]
    expect(await first()).toBe('Asha Rao')
    // The date is far in the future so that this user is newer than all in the sample data,
    // whenever the test runs.
    backend.insert('users', { name: 'Hari Das', inserted_at: '2099-01-01 10:00:00' })
    expect(await first()).toBe('Hari Das')
  })

  test('remove what belongs to a removed record', () => {
    const call = callOf('Administrator')
    const { records } = call
    // Counts anew on each call, so the same function gives the numbers before and after.
    const parts = () => ['chcklist_tasks', 'chcklist_subtasks'].map((table) => records.all(table).length)
    const before = parts()
    const checklist = records.insert('chcklistmasters', { name: 'Opening', entity_id: 1 })
    const task = records.insert('chcklist_tasks', { name: 'Lights', checklist_id: checklist.id })
    records.insert('chcklist_subtasks', { name: 'Lobby', checklist_tasks_id: task.id })
    // Only the checklist is named. Its task hangs on the checklist and the subtask on the task, so
    // the removal has to go down two levels for both counts to return to their old values.
    removeRow(call, findTable('chcklistmasters'), checklist.id)
    expect(parts()).toEqual(before)
  })

  test('return only the records of the requested department', async () => {
    const backend = createBackend()
    const call = await signIn('Administrator', 'acme', backend)
    const answer = await call('GET', '/tapi/subdepartment/3/getbydepartment')
    const expected = backend.rows('subdepartment').filter(({ department_id }) => department_id === 3)
    // Both sides are sorted, because the test is about which records are returned and not about
    // their order.
    expect(names(answer.body.data).toSorted()).toEqual(names(expected).toSorted())
  })
})

describe('the query of a list', () => {
  // Shared by all tests of this group and never emptied. The last test expects it to be empty at
  // first, so none of the queries before it may cause an entry.
  const log: string[] = []
  const backend = createBackend({ log: (line) => log.push(line) })
  for (const [name, city] of [
    ['A&B / C+D', 'East'],
    ['Plain', 'West'],
    ['Other', 'West'],
  ]) {
    // The queries below ask for entity 2, and the expected lists are complete, so no other
    // customers may exist there.
    backend.insert('customer', { name, city, entity_id: 2 })
  }

  // The third column lists the names in the order in which they were inserted. `no_city` and
  // `City` count as no choice and return all three, while a city that nobody has returns none.
  test.each([
    ['one value', 'city=East', ['A&B / C+D']],
    ['a list with brackets', 'city[]=East&city[]=West', ['A&B / C+D', 'Plain', 'Other']],
    ['a list with numbers', 'city[0]=East&city[1]=North', ['A&B / C+D']],
    ['a JSON list', `city=${encodeURIComponent('["East"]')}`, ['A&B / C+D']],
    ['a word for nothing chosen', 'city=no_city', ['A&B / C+D', 'Plain', 'Other']],
    ['the key itself in another case', 'city=City', ['A&B / C+D', 'Plain', 'Other']],
    ['stray separators', '&&city=East', ['A&B / C+D']],
    ['a value that nothing has', 'city=South', []],
  ])('can hold %s', async (_, query, expected) => {
    const call = await signIn('Administrator', 'acme', backend)
    // The doubled slash and the one at the end are intended: the address must still lead to the
    // same list.
    const answer = await call('GET', `/tapi//customer_multi_filter/?entity_id=2&${query}`)
    expect(names(answer.body.data)).toEqual(expected)
  })

  test('ignores parameters that the list does not accept, and names them in the log', async () => {
    const call = await signIn('Administrator', 'acme', backend)
    await call('GET', '/tapi/customer_multi_filter?entity_id=2&city=West')
    expect(log).toEqual([])
    // The name is not a filter of this list, so Delhi is returned although Goa was asked for.
    const answer = await call('GET', '/tapi/region?active=true&entity_id=1&name=Goa')
    expect(names(answer.body.data)).toContain('Delhi')
    // The entity is taken under the key `entity`, as in the first test, so `entity_id` is reported
    // along with `zone`.
    await call('POST', '/tapi/region', { region: { name: 'Bihar', entity_id: 1, zone: 'East' } })
    expect(log).toEqual([
      'GET /tapi/region?active=true&entity_id=1&name=Goa takes no name',
      'POST /tapi/region takes no entity_id, zone',
    ])
  })
})

describe('checks for names that are taken', () => {
  // The number is how many records already have the name: 1 means taken, 0 free. An address can
  // also hold the id of the record being edited, which does not count as a conflict with itself.
  // The encoded slash must stay part of the name and not split the address.
  test.each([
    ['different case and blanks', '/tapi/validate_region/%20GOA%20/1', 1],
    ['a free name', '/tapi/validate_region/Bihar/1', 0],
    ['the record itself', '/tapi/validate_region/Goa/3/1', 0],
    ['another entity', '/tapi/validate_region/Goa/2', 0],
    ['the entity before the id', '/tapi/validate_competencies_edit/Teamwork/1/1', 0],
    ['a name with a slash', `/tapi/validate_region/${encodeURIComponent('Goa/South')}/1`, 0],
    ['a name in the query', '/tapi/validate_uom?uom=number&entity_id=1', 1],
  ])('handle %s', async (_, address, found) => {
    const call = await signIn('Administrator')
    expect((await call('GET', address)).body.data).toHaveLength(found)
  })
})

describe('many records at once', () => {
  test('are saved in the order sent', async () => {
    const call = await signIn('Administrator')
    // The names are not in alphabetical order, so a sorted answer would fail.
    const region = [{ name: 'Zeta' }, { name: 'Alpha' }]
    const answer = await call('POST', '/tapi/region_upload', { region })
    expect(names(answer.body.data)).toEqual(['Zeta', 'Alpha'])
  })

  test('are all rejected if one of them is', async () => {
    const backend = createBackend()
    const call = await signIn('Administrator', 'acme', backend)
    const before = backend.rows('region').length
    // The first record is fine, but no region has the id 999. Since the good one comes first, it
    // must not remain stored when the second fails.
    const answer = await call('POST', '/tapi/region_upload', {
      region: [{ name: 'Good' }, { id: 999, name: 'Lost' }],
    })
    expect(answer.status).toBe(404)
    expect(backend.rows('region')).toHaveLength(before)
  })

  test('keep their ids when the same set is sent again', async () => {
    const backend = createBackend()
    const call = await signIn('Administrator', 'acme', backend)
    // The contract beside the list tells whose set is sent, so that rows missing from the new set
    // can be removed.
    const send = (dates: string[]) =>
      call('POST', '/tapi/multipleInsert/AmcDateSplit', {
        amc_date_split: dates.map((date) => ({ contract_id: 5, lift_id: 1, date })),
        contract_id: 5,
      })
    await send(['2025-01-01', '2025-02-01'])
    const first = backend.rows('amc_date_split').map(({ id, date }) => [id, date])
    await send(['2025-01-01', '2025-02-01'])
    expect(backend.rows('amc_date_split').map(({ id, date }) => [id, date])).toEqual(first)
    // The sets overlap in February: January has to go, February stays and March is added.
    await send(['2025-02-01', '2025-03-01'])
    expect(backend.rows('amc_date_split').map(({ date }) => date)).toEqual(['2025-02-01', '2025-03-01'])
  })
})

// No key, an empty value, `null` and the word for nothing chosen all count as missing. The row
// must stay active after each of them.
test.each(['', '?set_target_id=', '?set_target_id=null', '?set_target_id=no_set_target_id'])(
  'rejects a change that does not say which rows it is for ("%s")',
  async (query) => {
    const backend = createBackend()
    const call = await signIn('Administrator', 'acme', backend)
    const { id } = backend.insert('dynamic_rating', { set_target_id: 5, period: 'Apr' })
    expect((await call('GET', `/tapi/updatefalse_dynamic_rating${query}`)).status).toBe(422)
    expect(backend.rows('dynamic_rating').find((row) => row.id === id)?.active).toBe(true)
    // The same call with a target does change the row, which shows that the refusal above was due
    // to the missing value.
    await call('GET', '/tapi/updatefalse_dynamic_rating?set_target_id=5')
    expect(backend.rows('dynamic_rating').find((row) => row.id === id)?.active).toBe(false)
  },
)

describe('several lists in one request', () => {
  // Sends two lists: the first is always valid, and the second is a copy of it with the given
  // changes.
  const ask = async (changes: Record<string, unknown>) => {
    const call = await signIn('Administrator')
    const branches = {
      table_name: 'branch',
      if_exist_where: 'true',
      where_condition: { active: true },
      select_condition: ['id', 'name'],
      final_variable: 'branch_dataset',
    }
    return call('POST', '/tapi/to_get_all_mstr_custom_route', {
      tbl_params: [branches, { ...branches, ...changes }],
    })
  }

  test('are returned under the names given in the request', async () => {
    const { body } = await ask({ table_name: 'users', final_variable: 'people' })
    const { branch_dataset, people } = body.data as Record<string, Row[]>
    // Only the selected columns are returned, under the name from `final_variable`.
    expect(branch_dataset?.[0]).toEqual({ id: 1, name: 'Delhi' })
    expect(people?.[0]).toEqual({ id: 1, name: 'Asha Rao' })
  })

  test.each([
    ['a column that is not served', { table_name: 'users', select_condition: ['id', 'password'] }],
    ['a table that is not served', { table_name: 'sessions' }],
    ['a condition that is not served', { where_condition: { email: 'delhi@acme.co' } }],
  ])('are all rejected because of %s', async (_, changes) => {
    // One bad list is enough to reject the request, although the other one is valid.
    expect((await ask(changes)).status).toBe(422)
  })
})
