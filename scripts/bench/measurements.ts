import * as calculations from './calculations'
import * as code from './code'
import * as customers from './customers'
import * as everybody from './everybody'
import * as library from './library'
import * as liftcare from './liftcare'
import * as lists from './lists'
import * as lookups from './lookups'
import type { Measurement } from './measurement'
import * as payouts from './payouts'
import * as people from './people'
import * as planning from './planning'
import * as targets from './targets'
import * as tasks from './tasks'

/** All measurements, by the names that `npm run bench` accepts. */
export const measurements: Record<string, Measurement> = {
  ...code,
  ...lists,
  ...tasks,
  ...customers,
  ...people,
  ...targets,
  ...everybody,
  ...planning,
  ...payouts,
  ...library,
  ...liftcare,
  ...calculations,
  ...lookups,
}
