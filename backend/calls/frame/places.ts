/*
 * Answers look-ups of places. The two list routes read the shared `COMMON` records and return just
 * code and name, while the geocoder reads no table: it computes an address from the coordinates,
 * so the same position gives the same address.
 */
import type { GuestCalls } from '../../engine/call'
import { COMMON } from '../../engine/store'

/** Public lists of countries, states and cities, and a made-up address for any position. */
export const placeCalls: GuestCalls = {
  'GET country_list': ({ recordsOf }) =>
    recordsOf(COMMON)
      .all('countries')
      .map(({ code, name }) => ({ code, name })),
  'GET global/api/country/list': ({ query, recordsOf }) => {
    const flag = query.one('flag')
    const table = flag === 'city' ? 'cities' : flag === 'state' ? 'states' : 'countries'
    // Keeps just the keys that can narrow the chosen table: countries take neither, states only
    // `country_code`, cities both. An empty value adds no condition.
    const wanted = ['country_code', 'state_code'].flatMap((key) => {
      const value = query.one(key)
      return value && table !== 'countries' && !(key === 'state_code' && table === 'states')
        ? [[key, value]]
        : []
    })
    const rows = recordsOf(COMMON).where(table, Object.fromEntries(wanted))
    return { data: rows.map(({ code, name }) => ({ code, name })) }
  },
  'GET maps/api/geocode/json': ({ query }) => {
    // Without `latlng` the latitude becomes 0 but the longitude is undefined, so the check below
    // still rejects it.
    const [latitude, longitude] = (query.one('latlng') ?? '').split(',').map(Number)
    if (!Number.isFinite(latitude) || !Number.isFinite(longitude)) {
      return { error_message: 'The position is not readable', results: [] }
    }
    // The remainder keeps house numbers between 1 and 200. For 28.61,77.21 the sum is 2938.21,
    // rounded to 2938, which leaves 138 and gives number 139.
    const number = Math.round(Math.abs(Number(latitude) * 100 + Number(longitude))) % 200
    return { results: [{ formatted_address: `${number + 1}, Station Road, New Delhi 110001, India` }] }
  },
}
