/*
 * Joins the table groups into the one schema that is built when this module loads. The rules and
 * the `people` settings from rules.ts go in beside them, imported as `peopleOf` because a table
 * group has the same name.
 */
import { Schema } from '../engine/schema'
import type { Table } from '../engine/table'
import { admin } from './admin'
import { analytics } from './analytics'
import { approvals } from './approvals'
import { engagement } from './engagement'
import { frame } from './frame'
import { helpdesk } from './helpdesk'
import { incentives } from './incentives'
import { inventory } from './inventory'
import { library } from './library'
import { liftContracts } from './lift-contracts'
import { liftMasters } from './lift-masters'
import { liftPayments } from './lift-payments'
import { liftTickets } from './lift-tickets'
import { lifts } from './lifts'
import { masters } from './masters'
import { people } from './people'
import { performance } from './performance'
import { planning } from './planning'
import { people as peopleOf, rules } from './rules'
import { tasks } from './tasks'

/**
 * Table names must be unique across the groups: if two share a key, the later spread silently
 * replaces the earlier table.
 */
export const schema = new Schema(
  {
    ...frame,
    ...approvals,
    ...masters,
    ...people,
    ...tasks,
    ...helpdesk,
    ...engagement,
    ...performance,
    ...incentives,
    ...planning,
    ...analytics,
    ...liftMasters,
    ...lifts,
    ...liftContracts,
    ...liftTickets,
    ...liftPayments,
    ...inventory,
    ...admin,
    ...library,
  },
  { rules, people: peopleOf },
)

/**
 * Takes the key from a group, such as 'walkins', not the `body` name.
 */
export const findTable = (name: string): Table => schema.find(name)
