import { $tenant } from '@/frame/requests/http'
import { rowsOrNone } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'

/** A lift that a ticket can be raised for. */
export interface FoundLift {
  lift_id: Id
  customer_id: Id
  liftcode: string
  buildingname: string | null
  location: string | null
}

/** A record found in one of the four fields. */
export interface Found {
  id: Id
}

/** The four fields to search lifts by: where their options load from, the text to show, and the parameter. */
export const ways = [
  { key: 'id', label: 'Customer Code', address: 'get_customer_code', text: 'cust_code' },
  { key: 'name', label: 'Customer Name', address: 'get_customer_name', text: 'customername' },
  { key: 'lcode', label: 'Lift Code', address: 'get_lift_code', text: 'lift_code' },
  {
    key: 'bname',
    label: 'Building Name',
    address: 'get_building_name',
    text: 'buildingname',
    asks: 'building_name_data',
  },
] as const
type Way = (typeof ways)[number]

export type Choices = Record<Way['key'], Found | null>
export const noChoices = (): Choices => ({ id: null, name: null, lcode: null, bname: null })

export const pageOf = (way: Way) => (text: string, page: number) => {
  const member = 'asks' in way ? way.asks : way.text
  const params = { active: true, limit: 25, ...(text && { [member]: text }), page }
  return rowsOrNone<Found>($tenant.get(way.address, { params }))
}

export function findLifts(choices: Choices): Promise<FoundLift[]> {
  const params = Object.fromEntries(ways.map(({ key }) => [key, choices[key]?.id ?? 'no_data']))
  return rowsOrNone<FoundLift>($tenant.get('get_lift_data_byId', { params }))
}
