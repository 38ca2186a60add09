import { readActiveLevels } from '@/approvals/levels'
import { readInbox, type InboxRow } from '@/approvals/own-turn'
import { session } from '@/frame/session/session'
import type { ListAnswer } from '@/kit/lists/listed-rows'
import { notListed, NotListedError } from '@/kit/lists/not-listed'
import { cellText, pageOf, type Column } from '@/kit/lists/record-rows'
import { isNotFound, wasRejected } from '@/kit/requests/rejections'
import { sameId } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'
import { keptRows } from '../lists/kept-rows'
import { NOTHING, type ScopedQuestion } from '../lists/scoped-list'
import type { ListedDocument, PricedKind, PricedTab } from './priced-document'
import { readQuotation } from './priced-reads'

async function quotationOf({ transaction_mstr_id: mq_id }: InboxRow) {
  return { ...(await readQuotation(mq_id)), mq_id, open_approved_users: [session.number('USER_ID')!] }
}

/** Returns a contract from the inbox, which does not show to which quotation it belongs. */
const contractOf = (row: InboxRow) => ({
  mc_id: row.transaction_mstr_id,
  quotation_no: row.transaction_mstr_name,
  status: row.proc_approved_status,
})

async function readDocuments(kind: PricedKind, tab: PricedTab): Promise<ListedDocument[] | undefined> {
  const read = async (status: Parameters<typeof readInbox>[0]) =>
    (await readInbox(status)).filter((row) => row.proc_transaction_type === kind)
  if (tab === 'toapproved')
    return kind === 'MRContract'
      ? (await read('Just Created')).map(contractOf)
      : Promise.all((await read('Just Created')).map(quotationOf))
  if (tab === 'approved' && kind === 'MRQuotation')
    return (await Promise.all((await read('Approved')).map(quotationOf))).filter(
      ({ status }) => status === 'Quotation Approved',
    )
}

/**
 * Throws unless the user is an approver of these documents. Only then does an empty inbox mean that there are
 * none.
 */
async function needApprover(kind: PricedKind, refusal: unknown) {
  const approvers = (await readActiveLevels(kind)).flatMap(({ users_id }) => users_id)
  if (approvers.some((id) => sameId(id, session.number('USER_ID')))) return
  if (kind === 'MRQuotation' && approvers.length && isNotFound(refusal))
    throw new NotListedError('Quotations are only listed for their approvers here')
  notListed(refusal)
}

const TEXT = 'search_Text_value'

/**
 * Returns what lists the documents in the approver's inbox, if the server rejects the request for the whole
 * list. The search looks in all columns.
 */
export function inboxList(kind: PricedKind, tab: PricedTab, columns: readonly Column<ListedDocument>[]) {
  const readAll = keptRows(() => readDocuments(kind, tab), TEXT)

  return async (question: ScopedQuestion, refusal: unknown): Promise<ListAnswer<ListedDocument>> => {
    const all = wasRejected(refusal) && (await readAll(question))
    if (!all) return notListed(refusal)
    if (!all.length) await needApprover(kind, refusal)
    const text = question.words[TEXT]
    const wanted = text === NOTHING ? '' : comparable(text)
    const found = all.filter((row) =>
      comparable(columns.map((column) => cellText(column, row)).join('\n')).includes(wanted),
    )
    return { data: { data: question.whole ? found : pageOf(found, question), count: found.length } }
  }
}
