/*
 * Opens screens against a backend created with `withProposals: false` and checks what people see
 * when a list cannot be loaded. The first test visits lists that are missing altogether, the
 * second visits screens that still show their active records but not their inactive ones.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'

/**
 * Maps the exact heading of each screen to its path, grouped by the user who opens it.
 */
const LISTS = {
  admin: {
    Segments: '/segment',
    'Lead sources': '/lead_source/landing',
    Accounts: '/crm/landing',
    Leads: '/lead_landing',
    Surveys: '/survey',
    'Customer Target': '/customer_target',
    'Amc Cancel Category': '/amc_cancel_category_mstr',
    'Reference Number Type': '/refno_type_mstr',
    'Escalation Time': '/esclation_time_mstr',
    'Escalation Percentage': '/esclation_per',
    'Lift Services': '/lift_service',
    'Shelf life': '/shelf_life_landing',
  },
  owner: {
    Assets: '/Assets',
    Modules: '/modules',
    Screens: '/modules?table=screens',
    'Common users': '/Common_user',
  },
}

test.each(['admin', 'owner'] as const)('names the lists that the service does not offer: %s', async (as) => {
  const client = await openClient('/welcome', { as, backend: createBackend({ withProposals: false }) })
  for (const [title, path] of Object.entries(LISTS[as])) {
    await client.goTo(path)
    // The same client visits one path after another and the message is the same on each, so
    // without this wait the previous screen's message could satisfy the next check.
    await until(() => document.querySelector('h1')?.textContent === title, title)
    await client.see('This list is not available here')
    expect(client.offers('Try again')).toBe(false)
  }
})

// The columns are the user, the path, a record to expect, the label that opens the inactive
// records, and whether the record can be inactivated.
test.each([
  ['admin', '/tax_rate', 'GST 18%', 'Inactive', true],
  ['admin', '/terms_group', 'Taxes', 'Inactive', false],
  ['owner', '/template_process', 'Ward hygiene', 'In Active', true],
  ['owner', '/subtask_template/1/subtasks/?type=process&chk_id=1', 'Car door', 'In Active', true],
] as const)(
  'loads the active records through another call: %s, %s',
  async (as, path, record, inactive, isEditable) => {
    const client = await openClient(path, { as, backend: createBackend({ withProposals: false }) })
    await client.see(record)
    expect(client.offers(`Inactivate ${record}`)).toBe(isEditable)
    await client.click(inactive)
    await client.see('This list is not available here')
  },
)
