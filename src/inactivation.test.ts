/*
 * Checks how lists inactivate and activate records when the backend has no call for it. The client
 * first tries the call and, once that is rejected, changes the field "active" of the same record.
 * The tests compare the client's recorded writes with what the page then says. The later ones
 * cover a server that ignores the field, a list that fails to load again and lost responses.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../backend/backend'
import { openClient, type Client } from '../test/client'

const withoutCalls = () => createBackend({ withProposals: false })

/** Inactivates the first record of the open list. */
async function inactivate(client: Client, question = 'Do you want to inactivate', confirm = 'Inactivate') {
  await client.click('Inactivate')
  // The question's button can have the same label as the one in the list, so it is looked up
  // beside the question.
  await (await client.beside(question)).click(confirm)
}

/**
 * Other methods are left out, so that only attempts to change an existing record are counted.
 */
const changes = (client: Client) =>
  client.writes.filter(({ method }) => method === 'PUT' || method === 'PATCH')

function expectChangeOfField(client: Client, address: string, wrapper: string, method = 'PUT') {
  // The order matters: the rejected call comes first, then the change of the field. Anything after
  // these two fails the last check, such as a repeated request.
  const [rejected, changed, ...others] = changes(client)
  expect(changed!.method).toBe(method)
  expect(changed!.address).toMatch(new RegExp(`^${address}/\\d+$`))
  expect(rejected!.address).toBe(`${changed!.address}/inactivate`)
  // The wrapper may contain nothing but this field, so other values of the record are not sent
  // along and overwritten.
  expect(Reflect.get(changed!.body as object, wrapper)).toEqual({ active: false })
  expect(others).toEqual([])
}

// Each case has the page, the table in the address, the key that wraps the body if it differs from
// the table, and the method if it is not PUT. For example, "/function" sends `{ function: {
// active: false } }` to "tapi/functions/" and the id.
test.each([
  ['/role', 'roles'],
  ['/function', 'functions', 'function'],
  ['/competencies', 'competencies'],
  ['/skillsgroup', 'skillsgroup'],
  ['/service', 'service'],
  ['/servicecategory', 'service_category'],
  ['/kpi_additions', 'tbl_kpi_additions', 'tbl_kpi_addition'],
  ['/objective', 'objectives', 'objective'],
  ['/strategy', 'strategys', 'strategy'],
  // PUT only saves the answers of a form.
  ['/form_maintenance', 'form_maintenance', 'form_maintenance', 'PATCH'],
  ['/approval_list', 'approval_list'],
  ['/area_mstr', 'area_mstr'],
  ['/callFunctionType', 'call_function_type'],
  ['/customer_designation', 'customer_designation'],
  ['/customer_grade', 'customer_grade'],
  ['/machineRoomPosition', 'machine_room_position'],
  ['/pause_category', 'pause_category'],
  ['/division_landing', 'division_item'],
  ['/item_type_landing', 'item_type'],
  ['/section_landing', 'selection'],
])(
  '%s changes the field "active" of %s if there is no call to inactivate',
  async (page, table, wrapper = table, method = 'PUT') => {
    const client = await openClient(page, { backend: withoutCalls() })
    await inactivate(client)
    await client.see(/inactivated successfully/i)
    expectChangeOfField(client, `tapi/${table}`, wrapper, method)
  },
)

// The addresses are complete here because these pages use both "tapi" and "api". The last value
// names the list to open first on a page that has several.
test.each([
  ['/feature', 'tapi/features', 'features'],
  ['/Industry', 'api/industry', 'industries'],
  ['/partner', 'api/partners', 'partner'],
  ['/tkt_service_category', 'api/tbl_tkt_service', 'tbl_tkt_service'],
  ['/checklist_Template_page', 'api/kpiroles', 'kpiroles', 'KPI roles'],
  ['/checklist_Template_page', 'api/process', 'process', 'Processes'],
])('%s changes the field "active" of the platform owner\'s %s', async (page, address, wrapper, list = '') => {
  const client = await openClient(page, { as: 'owner', backend: withoutCalls() })
  if (list) {
    await client.click('Lists')
    await client.click(list)
  }
  await inactivate(client, 'InActivate ', 'InActivate')
  await client.see(/inactivated successfully/i)
  expectChangeOfField(client, address, wrapper)
})

test('activates a record by changing the field, too', async () => {
  const backend = withoutCalls()
  const [objective] = backend.rows('objectives')
  // The copy has its own name, so that it can be found in the list and told apart from the
  // original. It is inserted last, which is why the final check reads the last row.
  backend.insert('objectives', { ...objective, id: 90, name: 'Grow again', active: false })
  const client = await openClient('/objective', { backend })
  await client.click('Inactive')
  await (await client.beside('Grow again')).click('Activate')
  await (await client.beside('Do you want to activate')).click('Activate')
  await client.see('Activated successfully')
  // Only the last change is compared, so requests tried before it do not matter here.
  expect(changes(client).at(-1)).toMatchObject({ body: { objective: { active: true } } })
  expect(backend.rows('objectives').at(-1)).toMatchObject({ name: 'Grow again', active: true })
})

test('reports a failure if the server ignores the field', async () => {
  const backend = withoutCalls()
  const { handle } = backend
  // Renames the field on its way to the backend, so the request arrives but leaves "active" as it
  // was. The client can notice this only by checking the result.
  const ignores: typeof handle = ({ body, ...request }) =>
    handle({ ...request, body: typeof body === 'string' ? body.replace('"active"', '"ignored"') : body })
  const client = await openClient('/objective', { backend: { ...backend, handle: ignores } })
  await inactivate(client)
  await client.see('could not be inactivated. This cannot be done here.')
  expect(client.reads('Inactivated successfully')).toBe(false)
})

test('says that a record may have been inactivated if its list cannot be loaded again', async () => {
  const client = await openClient('/objective', { backend: withoutCalls() })
  // Waits until the list has loaded. If the failure were set earlier, it would hit the first load
  // and there would be no record to inactivate.
  await client.see(String(client.backend.rows('objectives')[0]!.name))
  client.fail('GET', 'tapi/objectives')
  await inactivate(client)
  await client.see('may have been inactivated. The list could not be loaded. Check before you try again.')
  // The change itself went through, so the page must not claim that it failed.
  expect(client.reads('could not be inactivated')).toBe(false)
})

test.each([
  ['the call', true],
  ['the changed field', false],
])('sends nothing more if the response to %s was lost', async (_, withProposals) => {
  const client = await openClient('/objective', { backend: createBackend({ withProposals }) })
  const [{ id }] = client.backend.rows('objectives') as [{ id: number }]
  client.loseResponse('PUT', `tapi/objectives/${id}${withProposals ? '/inactivate' : ''}`)
  await inactivate(client)
  await client.see('This may have gone through anyway.')
  // With the call, its lost response is the only change. Without it, the rejected call comes first
  // and the lost change of the field is the second. One more would mean that the client had tried
  // again.
  expect(changes(client)).toHaveLength(withProposals ? 1 : 2)
})
