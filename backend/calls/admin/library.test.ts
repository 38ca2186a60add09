/*
 * Checks how a tenant finds, adopts and updates the templates of the platform. One helper opens a
 * backend with a tenant's administrator and the platform owner signed in to it, and finds rows by
 * name. The tests of adoption keep to an order: read what is offered, record or copy it, then look
 * again to see that nothing is offered or copied twice.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

async function open() {
  const backend = createBackend()
  const [tenant, owner] = await Promise.all([
    signIn('Administrator', 'acme', backend),
    signIn('Platform owner', 'admin', backend),
  ])
  // Searches the backend at each call, so a test can look at a row again after a change. The cast
  // hides a name that is not found, which then shows up as undefined where the row is used.
  const row = (table: string, name: string) => backend.rows(table).find((row) => row.name === name) as Row
  return { backend, tenant, owner, row }
}

/**
 * Falls back to `kpi_name` for rows that have no `name`.
 */
const names = (rows: Row[]) => rows.map(({ name, kpi_name }) => name ?? kpi_name)

test('filters templates by industry and process', async () => {
  const { backend, tenant, owner } = await open()
  backend.insert('checklist_template', {
    product_code: 'MIROVANE_CHCK',
    name: 'One industry',
    approval: true,
    industry_id: 6,
    process_id: 2,
  })
  const address = '/api/checklist_template_all/withoutdomain?active=true&product_code=MIROVANE_CHCK&temp=All'
  const list = async (call: typeof tenant, filter: string) =>
    names((await call('GET', address + filter)).body.data)
  // Neither 'All' nor 'no_empty_process' may narrow the list.
  expect(await list(owner, '&ind=All&processs=no_empty_process')).toContain('Guest complaint')
  expect(await list(tenant, '&ind[]=6&processs=2')).toEqual(['One industry'])
  // Several ids in one filter are alternatives: industry 2 finds the first template and industry 6
  // the second.
  expect(await list(tenant, '&ind[]=2&ind[]=6')).toEqual(['Stock taking', 'One industry'])
})

test('lets a tenant mark a meeting template as adopted, but not change it', async () => {
  const { tenant, row } = await open()
  const { id } = row('minutes', 'Board meeting')
  expect((await tenant('PUT', `/api/minutes/${id}`, { minute: { adoptflag: true } })).status).toBe(200)
  // A second field next to the flag turns the mark into an ordinary change, for which this user
  // lacks the right.
  expect(
    (await tenant('PUT', `/api/minutes/${id}`, { minute: { adoptflag: true, name: 'Ours' } })).status,
  ).toBe(403)
  expect(row('minutes', 'Board meeting')).toMatchObject({ adoptflag: true, law: 'Companies Act' })
})

test('offers new tasks and subtasks of a template until the adopted checklist has recorded them', async () => {
  const { backend, tenant, row } = await open()
  const checklist = row('chcklistmasters', 'Monthly safety walk')
  const question = `mstr_checklist_id=${checklist.id}&temp_checklist_id=${String(checklist.template_id)}`
  const newer = async (level: string) =>
    (await tenant('GET', `/tapi/adopted_mstr_with_maxid_${level}_lvl?${question}`)).body.data as Row[]

  const tasks = await newer('task')
  expect(names(tasks)).toEqual(['Check the ladders', 'Check the cables', 'Open the first aid box'])
  // The last task has the highest id. Recording a lower one would leave the tasks above it on
  // offer.
  const task = tasks.at(-1)
  const [old] = await newer('sub_task')
  expect(old).toMatchObject({ vr_subtask_template: [{ name: 'Feet and rungs' }] })

  const [{ id: subtask }] = old!.vr_subtask_template as [Row]
  // These calls write although they are GET requests, so each one moves the checklist's marks.
  const record = (call: string, more: string) =>
    tenant(
      'GET',
      `/tapi/update_with_mastr_${call}_maxid?mstr_checklist_id=${checklist.id}&adopted_version=2&${more}`,
    )
  await record('task_lvl', `max_task_id=${task!.id}`)
  await record('sub_task_lvl', `task_id=${old!.id}&max_subtask_id=${subtask}`)
  expect([await newer('task'), await newer('sub_task')]).toEqual([[], []])
  expect(backend.rows('chcklistmasters').at(-1)).toMatchObject({ adopted_version: 2 })
})

test('copies the roles of a designation once, and adds only the new ones of the next version', async () => {
  const { backend, tenant } = await open()
  const before = backend.rows('role_assignments').length
  const added = () =>
    backend
      .rows('role_assignments')
      .slice(before)
      .map(({ role_name }) => role_name)
  const read = async () =>
    (
      (await tenant('GET', '/tapi/admin_masters_role_assignments_adopt?active=true&industry=All&process=All'))
        .body.data as Row[]
    )[0]!
  const { designation_id, department_id } = await read()
  const place = `entity_id=1&tenant_designation_id=2&tenant_department_id=2&admin_designation_id=${String(designation_id)}&admin_department_id=${String(department_id)}`
  await tenant('GET', `/tapi/admin_role_assignments_to_tenant_roles_initial?${place}`)
  // The repeated call must add nothing: three roles are expected, not six.
  await tenant('GET', `/tapi/admin_role_assignments_to_tenant_roles_initial?${place}`)
  expect(added()).toHaveLength(3)
  backend.insert('admin_role_assignments', {
    designation_id,
    department_id,
    role_name: 'Signs the plan',
    version: 3,
  })
  // Version 3 now exists, but the tenant's adopted version stays 2 until the next call copies the
  // new role, which brings the total from 3 to 4.
  expect(await read()).toMatchObject({ adopt_version: 2, tenant_designation_id: 2 })
  await tenant('GET', `/tapi/admin_role_to_tenant_roles_verByver?${place}&adopt_version=3`)
  expect(added()).toContain('Signs the plan')
  expect(added()).toHaveLength(4)
})
