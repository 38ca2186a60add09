import type { Company } from '../brands'
import { productionRow, type CollectionRow } from './production-row'

const COLLECTIONS: { brand: Company; collection: string }[] = [
  { brand: 'Morvet', collection: 'pellix_morvet_morvet_production_new' },
  { brand: 'Dunvale', collection: 'pellix_dunvale_dunvale_cpo_new' },
]

/** The requests that a reload sends. */
export interface Service {
  /** Returns the HTTP status. */
  truncate(): Promise<number>
  read(collection: string, page: number): Promise<{ totalPages: unknown; tableData: CollectionRow[] }>
  insert(dataset: object[]): Promise<unknown>
}

export type Reload =
  | { state: 'idle' | 'emptying' }
  | { state: 'running' | 'stopped'; brand: Company; page: number; percentage: number }
  | { state: 'done'; brand: Company; percentage: number }

/**
 * Empties the production table and fills it page by page, with one request at a time. Nothing is retried: if
 * a request fails, the reload stops. `tell` is called at every step.
 */
export async function reload(service: Service, tell: (now: Reload) => void): Promise<void> {
  tell({ state: 'emptying' })
  const status = await service.truncate().catch((error: unknown) => {
    tell({ state: 'idle' })
    throw error
  })
  if (status !== 200) return tell({ state: 'idle' })

  for (const { brand, collection } of COLLECTIONS) {
    let pages = 1
    let percentage = 0
    for (let page = 1; page <= pages; page++) {
      const step = (state: 'running' | 'stopped') => tell({ state, brand, page, percentage })
      step('running')
      try {
        const { totalPages, tableData } = await service.read(collection, page)
        pages = Math.ceil(Number(totalPages))
        // A collection without pages is complete after the first request.
        percentage = pages ? (page / pages) * 100 : 100
        const dataset = tableData.map(productionRow)
        step('running')
        await service.insert(dataset)
      } catch (error) {
        step('stopped')
        throw error
      }
    }
  }
  tell({ state: 'done', brand: 'Dunvale', percentage: 100 })
}
