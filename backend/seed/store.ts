/*
 * Builds the sample data of all tenants in one store and keeps it in memory under a key made of
 * the day. Callers go through seedStore, which runs build when the key has changed and stamps the
 * result with a hash of a second build made for a fixed date. hasOldSamples compares that stamp
 * with the one in another store. In build, the platform comes first, and each tenant then writes
 * through its own Records over the same store, in an order that lets later seeds look up rows of
 * earlier ones.
 */
import { createHash } from 'node:crypto'
import { toDay, toDayIn, toUtcDay } from '../engine/dates'
import { Records } from '../engine/records'
import { COMMON, Store } from '../engine/store'
import { copyProcesses } from '../mechanisms/new-tenant'
import { schema } from '../tables'
import { seedAppraisals } from './performance/appraisals'
import { seedAssignedWork } from './tasks/assigned-work'
import { seedBills } from './liftcare/bills'
import { seedCases } from './tasks/cases'
import { seedChecklists } from './tasks/checklists'
import { seedContracts } from './liftcare/contracts'
import { seedCrm } from './engagement/crm'
import { seedOrders, seedSalesStock } from './analytics/dashboards'
import { seedEngagement } from './engagement/engagement'
import { seedFieldForce } from './liftcare/field-force'
import { seedForms } from './tasks/forms'
import { seedHelpdesk } from './helpdesk/helpdesk'
import { seedIncentives } from './performance/incentives'
import { seedItemRecords } from './inventory/item-records'
import { seedItems } from './inventory/items'
import { seedTaxes } from './inventory/taxes'
import { seedWarehouses } from './inventory/warehouses'
import { seedKpis } from './performance/kpis'
import { seedAdopted } from './admin/library'
import { seedLiftMasters } from './liftcare/lift-masters'
import { seedLiftRoutes } from './liftcare/lift-routes'
import { seedLiftService } from './liftcare/lift-service'
import { seedLiftSpares } from './liftcare/lift-spares'
import { seedLiftTickets } from './liftcare/lift-tickets'
import { seedDelegations } from './liftcare/approvals'
import { seedLifts } from './liftcare/lifts'
import { seedMasters } from './masters/masters'
import { seedMeetings } from './helpdesk/meetings'
import { seedPellix } from './analytics/pellix'
import { seedPeople, seedUser } from './people/people'
import { seedPerformance } from './performance/performance'
import { seedPlanning } from './planning/planning'
import { seedPlans } from './performance/plans'
import { seedPlaces } from './masters/places'
import { seedPlatform } from './admin/platform'
import { seedQuotations } from './liftcare/quotations'
import { seedReceipts } from './liftcare/receipts'
import { seedRefusedItems } from './inventory/refused-items'
import { seedRoles } from './people/roles'
import { seedRules } from './tasks/rules'
import { seedStatements } from './planning/statements'
import { seedSurveys } from './engagement/surveys'
import { seedMaterial } from './liftcare/material'
import { seedTicketWork } from './helpdesk/ticket-work'
import { seedWalkins } from './engagement/walkins'

/**
 * One slot for the whole process: a build for a new day replaces the last one, and callers on the
 * same day share one object, not copies.
 */
let built: { day: string; store: Store } | undefined

/**
 * Returns a store with the sample tenants. A process builds it once a day, and again when the date changes in
 * UTC or at the sample company. Other stores take over its rows without copying them.
 */
export function seedStore(now: Date): Store {
  // The three days turn at different moments, so the key holds all of them. At 18:30 UTC it is
  // midnight in Kolkata: the third part moves on while the second stays, and the samples are built
  // again.
  const day = [toDay(now), toUtcDay(now), toDayIn('Asia/Kolkata', now)].join()
  if (built?.day !== day) {
    built = { day, store: build(now) }
    // The stamp goes in after build has returned, so it is not among the rows that get hashed.
    // version calls build directly and not seedStore, which keeps this from recursing.
    built.store.insert(COMMON, VERSION, { version: version() })
  }
  return built.store
}

/** The table with the version of the samples that a store started with. */
const VERSION = 'sample_version'

/** Whether a store started with samples that differ from the current ones. */
export const hasOldSamples = (store: Store, now: Date): boolean =>
  store.all(COMMON, VERSION)[0]?.version !== seedStore(now).all(COMMON, VERSION)[0]?.version

/** Returns a hash of the samples that does not depend on the date or on the salt of passwords. */
function version(): string {
  // With a fixed now, dates counted from it come out the same on each run, so the hash follows the
  // seeds and not the calendar.
  const rows = build(new Date(2000, 0, 1)).rows
  const text = JSON.stringify(rows, (name, value: unknown) => (name === 'password' ? undefined : value))
  return createHash('sha256').update(text).digest('hex')
}

function build(now: Date): Store {
  const store = new Store()
  const platform = new Records(store, schema, COMMON, now)
  // The entities of the clients come from here, and copyProcesses reads from platform, so this has
  // to run before the tenants are set up.
  const clients = seedPlatform(platform)
  seedPlaces(platform)

  const acme = new Records(store, schema, 'acme', now, undefined, clients.acme.entities[0])
  const roles = seedRoles(acme)
  copyProcesses(platform, acme)
  seedMasters(acme, clients.acme.entities)
  seedLiftMasters(acme)
  seedLiftRoutes(acme)
  seedLiftService(acme)
  seedLiftSpares(acme)
  // Takes the role ids from seedRoles. seedChecklists finds its people by email and falls back to
  // id 0 without an error, so it has to stay below this line.
  seedPeople(acme, clients.acme.entities, roles)
  seedLiftTickets(acme)
  seedLifts(acme)
  seedDelegations(acme)
  seedContracts(acme)
  seedBills(acme)
  seedQuotations(acme)
  seedReceipts(acme)
  seedRules(acme)
  seedHelpdesk(acme)
  seedMeetings(acme)
  seedEngagement(acme)
  seedCrm(acme)
  seedSurveys(acme)
  seedWalkins(acme)
  seedPerformance(acme)
  seedChecklists(acme)
  seedKpis(acme)
  // The second entity of the client is needed here; with only one, this argument would be
  // undefined.
  seedAppraisals(acme, clients.acme.entities[1])
  seedPlans(acme)
  seedIncentives(acme)
  seedPlanning(acme)
  seedStatements(acme)
  // Works on the tasks that seedChecklists added, as seedCases does. If either ran before it, the
  // lookups would come back empty and the work would be missing without an error.
  seedAssignedWork(acme)
  seedCases(acme)
  seedForms(acme)
  seedTicketWork(acme)
  seedFieldForce(acme)
  seedMaterial(acme)
  seedItems(acme)
  seedTaxes(acme)
  seedWarehouses(acme)
  seedItemRecords(acme)
  seedAdopted(acme)
  seedRefusedItems(acme)
  seedSalesStock(acme, ['Delhi', 'Jaipur', 'Lucknow'])

  const orchid = new Records(store, schema, 'orchid', now, undefined, clients.orchid.entities[0])
  seedUser(orchid, {
    name: 'Nisha Thomas',
    email: 'nisha@orchid.co',
    roles: [seedRoles(orchid).admin],
    entity: clients.orchid.entities,
  })
  copyProcesses(platform, orchid)
  for (const name of ['East', 'West']) orchid.insert('region', { name })

  // No entity is passed here and the user's list is empty, which gives a tenant whose user belongs
  // to no entity. No processes are copied for it either.
  const dormant = new Records(store, schema, 'dormant', now)
  seedUser(dormant, {
    name: 'Rohan Das',
    email: 'rohan@dormant.co',
    roles: [seedRoles(dormant).admin],
    entity: [],
  })

  const pellix = new Records(store, schema, 'pellix', now, undefined, clients.pellix.entities[0])
  copyProcesses(platform, pellix)
  seedPellix(pellix, clients.pellix.entities)
  seedSalesStock(pellix, ['Mumbai', 'Surat'])
  seedOrders(pellix)
  return store
}
