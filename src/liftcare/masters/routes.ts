/*
 * Expands the renewal type master into the routes that this module exports.
 */
import { masterRoutes } from '@/masters/engine/routes'
import { renewalType } from './renewal-type'

export const routes = [renewalType].flatMap(masterRoutes)
