import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { form, text, type FormsOfMaster } from '@/frame/masters/definition'
import { codeAfter } from './scenario-code'

const scenarios = {
  one: 'scenario',
  table: 'scenarios',
  client: $tenant,
  places: { landing: { path: '/scenarios', name: 'scenario_landing' } },
}

const name = text('name', 'Scenario Name')
const code = text('code', 'Scenario Code', { readonly: true })

/** A scenario can be stored without a name, but nothing finds one without a code. */
const newCode = text('code', 'Scenario Code', {
  readonly: true,
  required: 'Use "Add scenario" in the list of scenarios to get a new code',
})

/** The form of a new scenario; its code follows the highest number in use. */
export const scenarioAfter = (highest: unknown): FormsOfMaster => ({
  ...scenarios,
  add: form({
    heading: 'Add Scenarios',
    fields: [name, { ...newCode, blank: codeAfter(highest) }],
    ready: () => true,
    // The page can be older than the newest scenario.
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
