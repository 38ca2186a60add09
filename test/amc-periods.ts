import type { Client } from './client'
import { Person } from './person'

/** Enters maintenance periods for all lifts of a quotation or contract, and leaves the dialog open. */
export async function typePeriods(
  client: Client,
  entries: Record<string, string>,
  { edit, common, copy } = { edit: 'Edit AMC Details', common: 'For all lifts', copy: 'Copy to all' },
) {
  await client.click(edit)
  await client.see(common)
  const dialog = new Person(document.querySelector('[role="dialog"]')!)
  await dialog.choose('Renewal Type', 'Paid')
  for (const [label, value] of Object.entries(entries)) await dialog.fill(label, value)
  await dialog.click(copy)
  return dialog
}
