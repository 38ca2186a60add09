import { $tenant } from '@/frame/requests/http'
import { ifFound } from '@/kit/requests/rejections'

/**
 * Ends or deactivates records with a GET request. A 404 means that there are none (any more): these are the first
 * records, or the response to an earlier attempt was lost.
 */
export const switchOff = (address: string, params: object) => ifFound($tenant.get(address, { params }))
