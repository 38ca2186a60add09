import { toDay } from '../engine/dates'
import { Records } from '../engine/records'
import { COMMON, Store } from '../engine/store'
import { seedLiftMasters } from './lift-masters'
import { seedLiftWork } from './lift-work'
import { seedMasters } from './masters'
import { seedPeople, seedUser } from './people'
import { seedPlaces } from './places'
import { seedPlatform } from './platform'
import { seedRoles } from './roles'
import { seedRules } from './rules'
import { seedSubsystemMasters } from './subsystem-masters'
import { seedTickets } from './tickets'

let built: { day: string; store: Store } | undefined

/** The sample tenants. Built once a day in a process; stores take the rows over without copying them. */
export function seedStore(now: Date): Store {
  const day = toDay(now)
  if (built?.day !== day) built = { day, store: build(now) }
  return built.store
}

function build(now: Date): Store {
  const store = new Store()
  const platform = new Records(store, COMMON, now)
  const clients = seedPlatform(platform)
  seedPlaces(platform)

  const acme = new Records(store, 'acme', now, undefined, clients.acme.entities[0])
  const roles = seedRoles(acme)
  seedMasters(acme, clients.acme.entities)
  seedLiftMasters(acme)
  seedLiftWork(acme)
  seedPeople(acme, clients.acme.entities, roles)
  seedTickets(acme)
  seedRules(acme)
  seedSubsystemMasters(acme)

  const orchid = new Records(store, 'orchid', now, undefined, clients.orchid.entities[0])
  seedUser(orchid, {
    name: 'Nisha Thomas',
    email: 'nisha@orchid.co',
    roles: [seedRoles(orchid).admin],
    entity: clients.orchid.entities,
  })
  for (const name of ['East', 'West']) orchid.insert('region', { name })

  const dormant = new Records(store, 'dormant', now)
  seedUser(dormant, {
    name: 'Rohan Das',
    email: 'rohan@dormant.co',
    roles: [seedRoles(dormant).admin],
    entity: [],
  })
  return store
}
