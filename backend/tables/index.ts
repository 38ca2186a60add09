import { readNotes, type Table, type TableNotes } from '../engine/schema'
import { admin } from './admin'
import { analytics } from './analytics'
import { approvals } from './approvals'
import { engagement } from './engagement'
import { frame } from './frame'
import { helpdesk } from './helpdesk'
import { inventory } from './inventory'
import { liftContracts } from './lift-contracts'
import { liftMasters } from './lift-masters'
import { liftPayments } from './lift-payments'
import { liftTickets } from './lift-tickets'
import { lifts } from './lifts'
import { masters } from './masters'
import { people } from './people'
import { performance } from './performance'
import { planning } from './planning'
import { tasks } from './tasks'

const notes: Record<string, TableNotes> = {
  ...frame,
  ...approvals,
  ...masters,
  ...people,
  ...tasks,
  ...helpdesk,
  ...engagement,
  ...performance,
  ...planning,
  ...analytics,
  ...liftMasters,
  ...lifts,
  ...liftContracts,
  ...liftTickets,
  ...liftPayments,
  ...inventory,
  ...admin,
}

const tables = new Map<string, Table>()
const byAddress = new Map<string, Table>()
for (const [name, note] of Object.entries(notes)) {
  const table = readNotes(name, note)
  tables.set(name, table)
  for (const address of table.addresses) byAddress.set(address, table)
}
for (const table of tables.values()) {
  const owner = table.owner && table.fields.get(table.owner)?.table
  if (table.owner && owner) findTable(owner).parts.push([table.name, table.owner])
}

export function findTable(name: string): Table {
  const table = tables.get(name)
  if (!table) throw new Error(`There is no table ${name}`)
  return table
}

/** The table that is called under this address. */
export const tableAt = (address: string): Table | undefined => byAddress.get(address)
