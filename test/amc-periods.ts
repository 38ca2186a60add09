import type { Client } from './client'
import { Person } from './person'

/** Types the maintenance periods of all lifts into the dialog of a quotation or contract, and leaves it open. */
export async function typePeriods(client: Client, entries: Record<string, string>) {
  await client.click('Edit AMC Details')
  await client.see('For all lifts')
  const dialog = new Person(document.querySelector('[role="dialog"]')!)
  await dialog.choose('Renewal Type', 'Paid')
  for (const [label, value] of Object.entries(entries)) await dialog.fill(label, value)
  await dialog.click('Copy to all')
  return dialog
}
