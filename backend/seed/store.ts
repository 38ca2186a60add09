import { createHash } from 'node:crypto'
import { toDay } from '../engine/dates'
import { Records } from '../engine/records'
import { COMMON, Store } from '../engine/store'
import { copyProcesses } from '../mechanisms/new-tenant'
import { schema } from '../tables'
import { seedAppraisals } from './appraisals'
import { seedAssignedWork } from './assigned-work'
import { seedBills } from './bills'
import { seedCases } from './cases'
import { seedChecklists } from './checklists'
import { seedContracts } from './contracts'
import { seedCrm } from './crm'
import { seedOrders, seedSalesStock } from './dashboards'
import { seedEngagement } from './engagement'
import { seedFieldForce } from './field-force'
import { seedForms } from './forms'
import { seedHelpdesk } from './helpdesk'
import { seedIncentives } from './incentives'
import { seedItemRecords } from './item-records'
import { seedItems } from './items'
import { seedTaxes } from './taxes'
import { seedWarehouses } from './warehouses'
import { seedKpis } from './kpis'
import { seedAdopted } from './library'
import { seedLiftMasters } from './lift-masters'
import { seedLiftRoutes } from './lift-routes'
import { seedLiftService } from './lift-service'
import { seedLiftSpares } from './lift-spares'
import { seedLiftTickets } from './lift-tickets'
import { seedDelegations } from './approvals'
import { seedLifts } from './lifts'
import { seedMasters } from './masters'
import { seedMeetings } from './meetings'
import { seedPellix } from './pellix'
import { seedPeople, seedUser } from './people'
import { seedPerformance } from './performance'
import { seedPlanning } from './planning'
import { seedPlans } from './plans'
import { seedPlaces } from './places'
import { seedPlatform } from './platform'
import { seedQuotations } from './quotations'
import { seedReceipts } from './receipts'
import { seedRefusedItems } from './refused-items'
import { seedRoles } from './roles'
import { seedRules } from './rules'
import { seedStatements } from './statements'
import { seedSurveys } from './surveys'
import { seedMaterial } from './material'
import { seedTicketWork } from './ticket-work'
import { seedWalkins } from './walkins'

let built: { day: string; store: Store } | undefined

/** The sample tenants. Built once a day in a process; stores take the rows over without copying them. */
export function seedStore(now: Date): Store {
  const day = toDay(now)
  if (built?.day !== day) {
    built = { day, store: build(now) }
    built.store.insert(COMMON, VERSION, { version: version() })
  }
  return built.store
}

/** The table with the version of the samples that a store began with. */
const VERSION = 'sample_version'

/** Whether a store began with other samples than these. */
export const hasOldSamples = (store: Store, now: Date): boolean =>
  store.all(COMMON, VERSION)[0]?.version !== seedStore(now).all(COMMON, VERSION)[0]?.version

/** Changes with the samples, but not with the day or the salt of a password. */
function version(): string {
  const rows = build(new Date(2000, 0, 1)).rows
  const text = JSON.stringify(rows, (name, value: unknown) => (name === 'password' ? undefined : value))
  return createHash('sha256').update(text).digest('hex')
}

function build(now: Date): Store {
  const store = new Store()
  const platform = new Records(store, schema, COMMON, now)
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
  seedAppraisals(acme, clients.acme.entities[1])
  seedPlans(acme)
  seedIncentives(acme)
  seedPlanning(acme)
  seedStatements(acme)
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
