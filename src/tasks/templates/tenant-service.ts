import type { AxiosInstance } from 'axios'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'

export type TenantService = ReturnType<typeof tenantService>

/** The requests of a copy. Pages that work from the bare origin write the tenant API into the address themselves. */
export const tenantService = (client: AxiosInstance, prefix = '') => ({
  list: async <Row>(address: string) => listOf<Row>(await client.get(prefix + address)),
  put: (address: string, body: object = {}) => client.put(prefix + address, body),
  /** Answers the id of the new record. */
  create: async (table: string, body: object) =>
    (await client.post<{ data: { id: Id } }>(prefix + table, body)).data.data.id,
})
