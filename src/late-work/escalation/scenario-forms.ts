import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { form, text, type FormsOfMaster } from '@/frame/masters/definition'
import { codeAfter, nameOf } from './scenario-code'

const scenarios = {
  one: 'scenario',
  table: 'scenarios',
  client: $tenant,
  places: { landing: { path: '/scenarios', name: 'scenario_landing' } },
}

const name = text('name', 'Scenario Name', { required: 'Scenario Name is required' })
const code = text('code', 'Scenario Code', { readonly: true })

/** The code is required, because no screen can find a scenario without one. */
const newCode = text('code', 'Scenario Code', {
  readonly: true,
  required: 'Use "Add scenario" in the list of scenarios to get a new code',
})

/** Returns the form for a new scenario with the code after a number. */
export const scenarioAfter = (before: unknown): FormsOfMaster => ({
  ...scenarios,
  add: form({
    heading: 'Add Scenarios',
    fields: [
      { ...name, blank: nameOf(codeAfter(before)) },
      { ...newCode, blank: codeAfter(before) },
    ],
    ready: () => true,
    // Someone may have added a scenario since the page was opened.
    check: ({ code }, { entity }) => path`get_scenarios/${code}?entity_id=${entity}`,
    taken: ({ code }) => `Another scenario already has the code ${code}. Start again from the list.`,
    record: (values, { user, entity }) => ({ ...values, active: true, created_by: user, entity }),
  }),
})

export const storedScenario: FormsOfMaster = {
  ...scenarios,
  edit: form({
    heading: 'Edit Scenarios',
    fields: [name, code],
    ready: () => true,
    record: (values, { user, entity }) => ({ ...values, updated_by: user, entity }),
  }),
}
