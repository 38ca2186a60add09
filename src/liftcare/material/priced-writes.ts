import { approvalOf, approvalOpener, updateRecordStatus } from '@/frame/approvals/requests'
import type { ApprovalLevel } from '@/frame/approvals/rows'
import { $http, $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { alike, type Id } from '@/kit/values/ids'
import { NOTHING } from '../lists/scoped-list'
import { numberOf } from '../schedules/figures'
import { pricedRecord, totalOf, type PricedLine } from './prices'
import { lineStore } from './store-lines'

/** A line of a quotation, as it is read. */
export interface QuotedLine extends PricedLine {
  mqi_id: Id
  mr_quotation_id: Id
  mr_id: Id
  mr_item_id: Id
  version: number
}

export const readQuotedLines = async (quotationId: Id) =>
  listOf<QuotedLine>(await $tenant.get(path`get_mr_quotation_items/${quotationId}`)).map((line) => ({
    ...line,
    id: line.mqi_id,
  }))

interface Listed {
  lift_code: string
  total_amt: string | number
}

/** What has been priced for a lift lately, in a list of quotations or of contracts. */
async function pricedFor<Row extends Listed>(address: string, lift_code: string, total_amt: string | 0) {
  const all = await Promise.all(
    ['Pending', 'Approved'].map((status) =>
      $tenant.get(address, {
        params: {
          ...{ status, logged_user_id: session.number('USER_ID'), page: 1, pageSize: 50 },
          ...{ is_off_set: 'false', count_flag: 'true', search_Text_value: NOTHING },
        },
      }),
    ),
  )
  return all
    .flatMap((answer) => listOf<Row>(answer))
    .filter(
      (row) => alike(row, { lift_code }, 'lift_code') && numberOf(row.total_amt) === numberOf(total_amt),
    )
}

interface Document {
  lift_code: string
  lines(): readonly PricedLine[]
  levels: ApprovalLevel[]
}

/** Makes a quotation of a request. */
export function quotationSteps(mr_id: Id, { lift_code, lines, levels }: Document): Step[] {
  const record = () => ({
    ...{ mr_id, version: 1, active: true, status: 'Quotation Created' },
    total_amt: totalOf(lines()),
  })
  const create = createOnce({
    find: async ({ total_amt }: ReturnType<typeof record>) =>
      (await pricedFor<Listed & { mq_id: Id }>('get_mr_quotation_landing_data', lift_code, total_amt)).map(
        ({ mq_id }) => ({ id: mq_id }),
      ),
    create: async (mr_quotation) =>
      (await $tenant.post('/mr_quotation', { mr_quotation })).data.data as { id: Id },
    change: ({ id }, { total_amt }) => $tenant.put(path`mr_quotation/${id}`, { mr_quotation: { total_amt } }),
  })
  let id: Id = 0
  const storeLines = lineStore<PricedLine>({
    read: async () =>
      (await readQuotedLines(id)).map((line) => ({ id: line.mqi_id, key: String(line.mr_item_id) })),
    keyOf: (line) => String(line.id),
    create: (line) =>
      $tenant.post('/mr_quotation_item', {
        mr_quotation_item: {
          ...{ mr_quotation_id: id, mr_id, mr_item_id: line.id, ...pricedRecord(line), version: 1 },
        },
      }),
  })
  const open = approvalOpener('MRQuotation', levels)
  return [
    {
      failure: 'The quotation is not made.',
      async run() {
        id = (await create(record())).id
      },
    },
    {
      failure: 'The quotation is made, but some of its lines are missing.',
      run: () => storeLines(lines()),
    },
    {
      failure: 'The quotation is made, but nobody is asked to approve it yet.',
      run: () => open(Number(id)),
    },
  ]
}

/** Changes the discounts of a quotation: they become its next version. */
export function versionSteps(quotationId: Id, version: number, lines: () => readonly QuotedLine[]): Step[] {
  const next = version + 1
  const storeLines = lineStore<QuotedLine>({
    read: async () =>
      (await readQuotedLines(quotationId))
        .filter((line) => Number(line.version) === next)
        .map((line) => ({ id: line.mqi_id, key: keyOf(line) })),
    keyOf,
    create: (line) =>
      $tenant.post('/mr_quotation_item', {
        mr_quotation_item: {
          ...{ mr_quotation_id: line.mr_quotation_id, mr_id: line.mr_id, mr_item_id: line.mr_item_id },
          ...pricedRecord(line),
          version: next,
        },
      }),
    remove: (id) => takeOut([id]),
  })
  const takeOut = (ids: readonly Id[]) =>
    $tenant.put('/update_mr_quotation_item_false', {
      mrq_items: ids.map((id) => ({ id, active: false })),
    })
  return [
    {
      failure: 'The quotation is not changed.',
      sends: () => totalOf(lines()),
      async run(total_amt) {
        const { data } = await $tenant.get(path`get_mr_quotation/${quotationId}`)
        if (![version, next].includes(Number(data.data.version)))
          throw new FinalError('Somebody else has changed this quotation meanwhile. Please open it again.')
        await $http.put(path`/mr_quotation/${quotationId}`, {
          mr_quotation: { version: next, updated_by: session.number('USER_ID'), total_amt },
        })
      },
    },
    {
      failure: 'The quotation has its new total, but some lines still have the old prices.',
      sends: lines,
      run: () => storeLines(lines()),
    },
    {
      failure: 'The new lines are stored, but the old ones are still there.',
      run: () => takeOut(lines().map(({ mqi_id }) => mqi_id)),
    },
  ]
}
const keyOf = (line: QuotedLine) =>
  [line.mr_item_id, numberOf(line.discount_rate), numberOf(line.discount_per)].join()

/** An approver lets a quotation pass, with a mark for each line. */
export function approveSteps(quotationId: Id, lines: () => readonly QuotedLine[]): Step[] {
  const approval = approvalOf('MRQuotation', Number(quotationId))
  const refresh = () => updateRecordStatus('MRQuotation', Number(quotationId))
  return [
    {
      failure: 'The quotation is not approved.',
      run: () =>
        $http.put(path`/mr_quotation/${quotationId}`, { mr_quotation: { status: 'Quotation Approved' } }),
    },
    {
      failure: 'The marks of the lines are not stored, and nothing is approved yet.',
      sends: lines,
      run: () =>
        $tenant.put('/multi_update_mr_quot_items', {
          mr_quot_items: lines().map(({ mqi_id: id, discount_rate, discount_per, approval_flag }) => ({
            ...{ id, discount_rate, discount_per, approval_flag: approval_flag ?? false },
          })),
        }),
    },
    {
      failure: 'Your approval is not stored.',
      run: () =>
        approval.decide('approve').catch(async (error) => {
          // The quotation said too early that it was approved.
          await refresh().catch(() => {})
          throw error
        }),
    },
    { failure: 'Your approval is stored, but the quotation does not say so yet.', run: refresh },
  ]
}

/** Makes a contract of an approved quotation. */
export function contractSteps(mrq_id: Id, { lift_code, lines, levels }: Document): Step[] {
  const create = createOnce({
    find: async ({ total_amt }: { total_amt: string | 0 }) =>
      (await pricedFor<Listed & { mc_id: Id }>('get_mr_contract_landing_data', lift_code, total_amt)).map(
        ({ mc_id }) => ({ id: mc_id }),
      ),
    create: async (total) =>
      (
        await $tenant.post('/mr_contract', {
          mr_contract: { mrq_id, active: true, status: 'Contract Created', ...total },
        })
      ).data.data as { id: Id },
  })
  let id: Id = 0
  const storeLines = lineStore<PricedLine>({
    read: async () =>
      listOf<{ id: Id; mr_contract_id: Id; mrq_items_id: Id }>(await $tenant.get('mr_contract_items'))
        .filter(({ mr_contract_id }) => String(mr_contract_id) === String(id))
        .map((line) => ({ id: line.id, key: String(line.mrq_items_id) })),
    keyOf: (line) => String(line.id),
    create: (line) =>
      $tenant.post('/mr_contract_items', {
        mr_contract_items: { mr_contract_id: id, mrq_id, mrq_items_id: line.id, ...pricedRecord(line) },
      }),
  })
  const open = approvalOpener('MRContract', levels)
  return [
    {
      failure: 'The contract is not made.',
      async run() {
        id = (await create({ total_amt: totalOf(lines()) })).id
      },
    },
    {
      failure: 'The contract is made, but some of its lines are missing.',
      run: () => storeLines(lines()),
    },
    {
      failure: 'The contract is made, but nobody is asked to approve it yet.',
      run: () => open(Number(id)),
    },
  ]
}
