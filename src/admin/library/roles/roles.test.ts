/*
 * Drives the template page as a user would: each test fills a fresh backend, opens one tab through
 * the query, and finds buttons and names by their visible text. Outcomes are checked on the page,
 * in the backend's rows or in the requests sent. Rows needed at the start must exist before the
 * client opens.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { eachRow, withChangedResponse } from '../../../../test/changed-response'
import { openClient } from '../../../../test/client'

test("adopts roles that another company already has, and updates them under the company's own designation", async () => {
  const backend = createBackend()
  const templates = backend.rows('admin_role_assignments')
  const [north] = backend.rows('designation').filter(({ name }) => name === 'Technician')
  const south = backend.insert('designation', { name: 'Fitter', entity_id: 2 })
  // This adoption belongs to another company, so templatesIn matches it to none of the current
  // company's designations and sets tenant_designation_id to null. The template must therefore
  // still be open to adoption.
  backend.insert('role_assignments', {
    designation_id: south.id,
    entity_id: 2,
    role_name: templates[0]!.role_name,
    template_id: templates[0]!.id,
    adopt_version: 1,
  })
  const rolesOf = (designation: unknown) =>
    backend
      .rows('role_assignments')
      .filter(({ designation_id, template_id }) => designation_id === designation && template_id)
      .map(({ role_name }) => role_name)

  const client = await openClient('/checklist_Template_page?tab_selections_name=role_assignments', {
    backend,
  })
  await client.see(String(templates[0]!.role_name))
  await client.click('Adopt Senior designation')
  await client.choose('Designation', 'Technician')
  await client.choose('Department', 'Service')
  await client.click('Adopt')
  await client.see('Adopted Successfully.!')
  await client.click('OK')
  expect([rolesOf(south.id).length, rolesOf(north!.id).length]).toEqual([1, 3])

  // The added role shares the first template's designation and department, so placedTemplates puts
  // it in the same group, whose highest version becomes at least 3.
  const { designation_id, department_id } = templates[0]!
  backend.insert('admin_role_assignments', {
    designation_id,
    department_id,
    role_name: 'Signs the plan',
    version: 3,
  })
  await client.click('Update Senior designation')
  await client.see('Adopted Successfully.!')
  expect([rolesOf(south.id).length, rolesOf(north!.id).at(-1)]).toEqual([1, 'Signs the plan'])
  await client.click('OK')
  await client.click('Update Senior designation')
  await client.see('There is no newer version yet.')
  // Update was clicked twice, but the second click has to end with the message alone, without
  // another request.
  expect(client.sent('GET', 'tapi/admin_role_to_tenant_roles_verByver')).toHaveLength(1)
})

test('asks for the next version of adopted roles if the library does not say which versions it has', async () => {
  const backend = createBackend()
  const [template] = backend.rows('admin_role_assignments')
  const { id: designation_id } = backend.row('designation', { name: 'Technician' })
  const { role_name, id: template_id } = template!
  backend.insert('role_assignments', { designation_id, role_name, template_id, adopt_version: 1 })
  const unversioned = eachRow((role) => ({ ...role, version: undefined }))
  const client = await openClient('/checklist_Template_page?tab_selections_name=role_assignments', {
    backend: withChangedResponse(backend, 'api/admin_role_assignments?', unversioned),
  })
  await client.click('Update Senior designation')
  // The request may go out after the click has returned, so the count is polled.
  await expect.poll(() => client.sent('GET', 'tapi/admin_role_to_tenant_roles_verByver')).toHaveLength(1)
})

test('does not show an inactive designation as "All designations"', async () => {
  const backend = createBackend()
  const senior = backend.row('admin_masters', { name: 'Senior designation' })
  backend.insert('admin_masters', { ...senior, active: false }, 'admin')
  const client = await openClient('/checklist_Template_page?tab_selections_name=skills', { backend })
  // Until the designations are loaded, designationIn returns an empty text. Waiting for this name
  // first keeps the next check from passing too early.
  await client.see('Inactive designation')
  expect(client.reads('All designations')).toBe(false)
  await client.see('Speaks openly about mistakes')
})
