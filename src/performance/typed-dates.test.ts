/*
 * Drives several screens through one shared test body: each case opens a path, makes the clicks
 * and choices that lead to its form, then tries to save with an incomplete date and with an empty
 * one. Labels in a case must match the screen's text, and a new screen needs only a new case.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../test/client'

interface Screen {
  path: string
  /** What to click first. */
  clicks?: string[]
  choices?: Record<string, string>
  date: string
  button: string
}

test.each<[string, Screen]>([
  [
    'incentives on ratings',
    {
      path: '/incentive_detail',
      clicks: ['Select Vikram Nair', 'Edit (1)'],
      date: 'Effective From',
      button: 'Set Incentive (1)',
    },
  ],
  [
    'incentives on KPIs',
    {
      path: '/incentive_policy',
      clicks: ['Select Imran Sheikh', 'Edit (1)'],
      date: 'Effective From of Imran Sheikh',
      button: 'Update Incentive',
    },
  ],
  [
    'pay-out frequencies',
    {
      path: '/payout_frequency',
      clicks: ['Set Frequency', 'Select Neha Bansal'],
      choices: { Frequency: 'Quarterly' },
      date: 'Effective From',
      button: 'Save Frequency',
    },
  ],
  [
    'weightages',
    {
      path: '/set_weightage',
      choices: { Department: 'Service', Employee: 'Imran' },
      date: 'Effective from, KPI-4 - Attendance',
      button: 'Save',
    },
  ],
  ['the appraisal year', { path: '/appraisal_add', date: 'First day', button: 'Save' }],
])(
  'does not save %s with a deleted or half-typed date',
  async (_, { path, clicks, choices, date, button }) => {
    const client = await openClient(path)
    for (const name of clicks ?? []) await client.click(name)
    for (const [list, option] of Object.entries(choices ?? {})) await client.choose(list, option)
    for (const [text, message] of [
      ['31/1', 'Please enter valid date'],
      ['', /required/i],
    ] as const) {
      await client.fill(date, text)
      await client.click(button)
      await client.see(message)
      // Where the message comes with an ok button, it is dismissed before the next text is filled
      // in.
      if (client.offers('ok')) await client.click('ok')
    }
    // Checked after both attempts, so a write sent by either one fails the test.
    expect(client.writes).toEqual([])
  },
)
