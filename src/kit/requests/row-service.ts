import type { AxiosInstance } from 'axios'
import type { Id } from '../values/ids'
import { listOf } from './list-of'

export type RowService = ReturnType<typeof rowService>

/** The requests of a `rowWriter`. The `prefix` is "api/" or "tapi/" if the client does not add it. */
export const rowService = (client: AxiosInstance, prefix = '') => ({
  list: async <Row>(address: string) => listOf<Row>(await client.get(prefix + address)),
  put: (address: string, body: object = {}) => client.put(prefix + address, body),
  /** Returns the id of the new record. */
  create: async (table: string, body: object) =>
    (await client.post<{ data: { id: Id } }>(prefix + table, body)).data.data.id,
})
