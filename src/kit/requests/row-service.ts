import type { AxiosInstance } from 'axios'
import type { Id } from '../values/ids'
import { listOf } from './list-of'

export type RowService = ReturnType<typeof rowService>

/** The requests of a `rowWriter`. Pages that work from the bare origin write the service into the address themselves. */
export const rowService = (client: AxiosInstance, prefix = '') => ({
  list: async <Row>(address: string) => listOf<Row>(await client.get(prefix + address)),
  put: (address: string, body: object = {}) => client.put(prefix + address, body),
  /** Answers the id of the new record. */
  create: async (table: string, body: object) =>
    (await client.post<{ data: { id: Id } }>(prefix + table, body)).data.data.id,
})
