import { $tenant } from '@/frame/requests/http'
import { fitsOneAddress } from '@/kit/requests/batches'
import { listOf } from '@/kit/requests/list-of'
import { readInBatches } from '@/kit/requests/read-in-batches'
import { ifFound } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'

export interface ReportParams {
  [name: string]: unknown
  employee_id: readonly Id[] | string
  /** The page to load and its size, if the server does the paging. */
  page?: number
  size?: number
}

interface LoadedReport {
  data: object[]
  /** The rows of all pages, if the server does the paging. */
  total_data?: object[]
}

const NOTHING: { data: LoadedReport } = { data: { data: [], total_data: [] } }

/**
 * Loads the rows of a report. If there are too many employees for one address, it loads all pages for each
 * group of them, and takes the page from the joined rows.
 */
export async function readReport(address: string, params: ReportParams): Promise<LoadedReport> {
  const { employee_id: people, page, size = 0 } = params
  const ask = async (changes: Partial<ReportParams>) =>
    (await ifFound($tenant.get<LoadedReport>(address, { params: { ...params, ...changes } }))) ?? NOTHING

  if (typeof people === 'string' || fitsOneAddress(people)) {
    const answer = await ask({})
    return { data: listOf(answer), total_data: answer.data.total_data }
  }
  const answers = await readInBatches(people, (employee_id) => ask({ employee_id, page: page && 1 }))
  const rows = answers.flatMap((answer) => listOf<object>(answer, page ? 'total_data' : 'data'))
  return page ? { data: rows.slice((page - 1) * size, page * size), total_data: rows } : { data: rows }
}
