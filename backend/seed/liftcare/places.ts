import type { Records } from '../../engine/records'
import { toIds } from '../../engine/values'

/** An address in a city of the country, as customers and buildings have it. */
export function cityAddress(records: Records, city_name: string) {
  const city = records.where('cities', { name: city_name })[0] ?? records.all('cities')[0]
  const [state] = records.where('states', { code: city?.state_code })
  return {
    city_name,
    city: city?.code,
    state: state?.code,
    state_name: state?.name,
    country: 'IN',
    country_name: 'India',
  }
}

/** The first area in which a branch works. */
export const areaOf = (records: Records, branch: unknown) =>
  records.all('area_mstr').find(({ branch_id }) => toIds(branch_id).includes(Number(branch)))?.id
