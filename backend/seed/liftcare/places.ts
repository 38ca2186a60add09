import type { Records } from '../../engine/records'
import { toIds } from '../../engine/values'

/** Returns the address fields of a city, as customers and buildings have them. */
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

/** Returns the first area of a branch. */
export const areaOf = (records: Records, branch: unknown) =>
  records.all('area_mstr').find(({ branch_id }) => toIds(branch_id).includes(Number(branch)))?.id
