/*
 * Checks that readMailSwitch falls back to its argument when the scenario has no set-up in use.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { readMailSwitch } from './mail-switch'

test.each([
  ['the text "[]"', false],
  ['an empty list', true],
])('uses the default for emails if the service sends %s for a missing set-up', async (_, withProposals) => {
  const backend = createBackend({ withProposals })
  const scenario = backend.row('scenarios', { code: 'ES002' })
  backend.insert('esclation', { ...backend.row('esclation', { scenarios_id: scenario.id }), active: false })
  await openClient('/welcome', { backend })
  // Asking with both defaults shows that the result is the argument and not a stored value.
  expect([await readMailSwitch(true), await readMailSwitch(false)]).toEqual([true, false])
})
