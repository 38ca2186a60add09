import { approvalOpener } from '@/approvals/ask-approvers'
import { approvalOf } from '@/approvals/decide'
import type { ApprovalLevel } from '@/approvals/rows'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { noneIfMissing } from '@/kit/requests/list-of'
import { ifFound, ifListed } from '@/kit/requests/rejections'
import { notSaved } from '@/kit/requests/partly-saved'
import { path } from '@/kit/requests/path'
import { ExplainedError, FinalError } from '@/kit/requests/save-failure'
import { sendAll, filterAsync } from '@/kit/requests/send-all'
import { answerOr } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { numberOf } from '../schedules/figures'
import { NEW_QUOTATION } from './priced-document'
import { readPriced, readQuotation, readQuotedLines } from './priced-reads'
import { pricedRecord, totalOf, type PricedLine } from './prices'
import { keyOf, removeLines } from './quotation-changes'
import { readRequestStatus } from './request'
import { lineStore } from './store-lines'

interface ListedPrice {
  mq_id: Id
  lift_code: string
  total_amt: string | number
}

const NEW_CONTRACT = 'Contract Created'

/**
 * Throws if a document was rejected or cancelled in the meantime, because nothing can be based on it then. Only
 * approved ones are offered, and their own status may not show that yet.
 */
async function unlessRejected(name: string, readStatus: () => Promise<string>) {
  if (/reject|cancel/i.test(await answerOr('', readStatus)))
    throw new FinalError(`This ${name} is no longer approved.`)
}

/**
 * The material requests and quotations from which a document was created since the page was loaded. Only used
 * if the list of these documents cannot be loaded. Signing out does not reload the page, so the tenant is part
 * of the key.
 */
const used = new Set<string>()

/**
 * Returns a check that warns once if a document is already based on `source`, such as "quotation 7", and a
 * function that remembers a new one. `readBased` loads those based on it.
 */
function duplicateCheck(source: string, readBased: () => Promise<readonly unknown[]>, warning: string) {
  const key = `${session.text('domain')} ${source}`
  let isWarned = false
  let isUnlisted = false
  async function hasOne() {
    const listed = await answerOr(undefined, () => ifFound(readBased()))
    isUnlisted = !listed
    return listed ? listed.length > 0 : used.has(key)
  }
  return {
    async check() {
      if (isWarned || !(await hasOne())) return
      isWarned = true
      throw new ExplainedError(warning)
    },
    remember: () => void (isUnlisted && used.add(key)),
  }
}

interface Document {
  lift_code: string
  lines(): readonly PricedLine[]
  levels: ApprovalLevel[]
}

/** Returns the quotations for a material request that are pending or approved. Only their lines name it. */
async function readQuotations(mr_id: Id, lift_code: string) {
  const listed = await readPriced<ListedPrice>('get_mr_quotation_landing_data')
  return filterAsync(
    listed.filter((row) => row.lift_code === lift_code),
    async ({ mq_id }) =>
      (await noneIfMissing(readQuotedLines(mq_id))).some((line) => sameId(line.mr_id, mr_id)),
  )
}

/** Returns the steps that create a quotation from a material request. */
export function quotationSteps(mr_id: Id, { lift_code, lines, levels }: Document): Step[] {
  const record = () => ({
    mr_id,
    version: 1,
    active: true,
    status: NEW_QUOTATION,
    total_amt: totalOf(lines()),
  })
  const create = createOnce({
    async find({ total_amt }: ReturnType<typeof record>) {
      const listed = await ifListed(readPriced<ListedPrice>('get_mr_quotation_landing_data'))
      if (!listed) return
      const those = listed
        .filter((row) => row.lift_code === lift_code && numberOf(row.total_amt) === numberOf(total_amt))
        .map(({ mq_id }) => ({ id: mq_id }))
      return filterAsync(those, async ({ id }) => (await noneIfMissing(readQuotedLines(id))).length === 0)
    },
    // No quotations need to be excluded: older ones have lines.
    known: () => [],
    create: async (mr_quotation) =>
      (await $tenant.post('/mr_quotation', { mr_quotation })).data.data as { id: Id },
    change: ({ id }, { total_amt }) => $tenant.put(path`mr_quotation/${id}`, { mr_quotation: { total_amt } }),
  })
  let id: Id = 0
  const storeLines = lineStore<PricedLine>({
    async read() {
      const stored = await noneIfMissing(readQuotedLines(id))
      return stored.map((line) => ({ id: line.mqi_id, key: keyOf(line) }))
    },
    keyOf: (line) => keyOf({ ...line, mr_item_id: line.id }),
    remove: (id) => removeLines([id]),
    create: (line) =>
      $tenant.post('/mr_quotation_item', {
        mr_quotation_item: {
          mr_quotation_id: id,
          mr_id,
          mr_item_id: line.id,
          ...pricedRecord(line),
          version: 1,
        },
      }),
  })
  const open = approvalOpener('MRQuotation', levels, { once: true })
  const duplicates = duplicateCheck(
    `request ${mr_id}`,
    () => readQuotations(mr_id, lift_code),
    'This material request already has a quotation. Press again to create another one.',
  )
  return [
    {
      failure: 'The quotation was not created.',
      sends: record,
      async run() {
        if (!create.tried()) {
          await unlessRejected('material request', () => readRequestStatus(mr_id))
          await duplicates.check()
        }
        id = (await create(record())).id
        duplicates.remember()
      },
    },
    {
      failure: 'The quotation was created, but some of its lines are missing.',
      sends: lines,
      run: () => storeLines(lines()),
    },
    { failure: 'The quotation was created, but was not sent for approval.', run: () => open(Number(id)) },
  ]
}

/** Returns the contracts of a quotation that are pending or approved. */
async function readContracts(mrq_id: Id) {
  type ListedContract = { mc_id: Id; mq_id: Id; status: string }
  const contracts = await readPriced<ListedContract>('get_mr_contract_landing_data')
  return contracts.filter(({ mq_id }) => sameId(mq_id, mrq_id))
}

/**
 * Returns contracts of this quotation that were begun, but never sent for approval, or undefined if the server
 * does not show which ones these are.
 */
async function readBegun(mrq_id: Id) {
  const contracts = await ifListed(readContracts(mrq_id))
  if (!contracts) return
  const those = contracts.filter(({ status }) => status === NEW_CONTRACT).map(({ mc_id }) => ({ id: mc_id }))
  return ifListed(
    filterAsync(those, async ({ id }) => !(await approvalOf('MRContract', Number(id)).hasRows())),
  )
}

/** Returns the steps that create a contract from an approved quotation. */
export function contractSteps(mrq_id: Id, { lines, levels }: Omit<Document, 'lift_code'>): Step[] {
  const create = createOnce({
    find: () => readBegun(mrq_id),
    // No contracts need to be excluded: older ones have been sent for approval.
    known: () => [],
    create: async (total: { total_amt: string | 0 }) =>
      (
        await $tenant.post('/mr_contract', {
          mr_contract: { mrq_id, active: true, status: NEW_CONTRACT, ...total },
        })
      ).data.data as { id: Id },
  })
  let id: Id = 0
  /**
   * The lines still to be saved. The lines of a contract cannot be loaded, so those without a response are
   * sent again.
   */
  let left = lines()
  const storeLine = (line: PricedLine) =>
    $tenant.post('/mr_contract_items', {
      mr_contract_items: { mr_contract_id: id, mrq_id, mrq_items_id: line.id, ...pricedRecord(line) },
    })
  const open = approvalOpener('MRContract', levels, { once: true })
  const duplicates = duplicateCheck(
    `quotation ${mrq_id}`,
    () => readContracts(mrq_id),
    'This quotation already has a contract. Press again to create another one.',
  )
  return [
    {
      failure: 'The contract was not created.',
      async run() {
        if (!create.tried()) {
          await unlessRejected('quotation', async () => (await readQuotation(mrq_id)).status)
          await duplicates.check()
        }
        id = (await create({ total_amt: totalOf(lines()) })).id
        duplicates.remember()
      },
    },
    {
      failure: 'The contract was created, but some of its lines are missing.',
      async run() {
        const { failed } = await sendAll(left, storeLine)
        left = failed.map(({ item }) => item)
        if (failed.length) throw notSaved(failed, ({ item_name }) => item_name)
      },
    },
    { failure: 'The contract was created, but was not sent for approval.', run: () => open(Number(id)) },
  ]
}
