/*
 * Describes the lists of material quotations and contracts, one for each kind and approval status.
 * Both kinds share one builder for the columns, scope and request, and differ in their title,
 * extra columns and buttons. A list is first requested from the landing address of its kind. If
 * that fails, the error goes to the approver's inbox, which either answers in its place or throws.
 */
import { mdiCheckDecagramOutline, mdiFileSign } from '@mdi/js'
import { session } from '@/frame/session/session'
import type { Column } from '@/kit/lists/record-rows'
import { EDIT, VIEW, type RowButton } from '@/kit/lists/row-buttons'
import { amountIfAny } from '@/kit/values/amounts'
import { canDecide } from '../approvals/open-users'
import { askByAddress, type PageButton, type ScopedList } from '../lists/scoped-list'
import {
  NEW_QUOTATION,
  PRICED_TABS,
  type ListedDocument,
  type PricedKind,
  type PricedTab,
} from './priced-document'
import { inboxList } from './priced-inbox'

const facts: Column<ListedDocument>[] = [
  { text: 'Quotation No', value: 'quotation_no', lead: true },
  { text: 'Lift Code', value: 'lift_code' },
  { text: 'MR Type', value: 'mr_type' },
  { text: 'Customer Name', value: 'customer_name' },
  { text: 'Branch', value: 'branch' },
]
const rest: Column<ListedDocument>[] = [
  { text: 'Total Amount', value: 'total_amt', align: 'end', format: amountIfAny },
  { text: 'Status', value: 'status', chip: true },
]

const addresses: Record<PricedKind, string> = {
  MRQuotation: 'get_mr_quotation_landing_data',
  MRContract: 'get_mr_contract_landing_data',
}

const listOf = (
  title: string,
  tab: PricedTab,
  kind: PricedKind,
  more: Column<ListedDocument>[],
  buttons: PageButton<ListedDocument>[],
): ScopedList<ListedDocument> => {
  // The inbox search looks through exactly these columns, so S.No and Action, which are not facts
  // of a document, are only added for the table below.
  const columns = [...facts, ...more, ...rest]
  const askInbox = inboxList(kind, tab, columns)
  return {
    name: `${title} ${PRICED_TABS[tab].text}`,
    // The inbox can only stand in for To be Approved and for approved quotations. On the other
    // lists, a failed request remains a failure.
    ask: (question) =>
      askByAddress(addresses[kind], { status: PRICED_TABS[tab].status })<ListedDocument>(question).catch(
        (error: unknown) => askInbox(question, error),
      ),
    // The user is read when the scope is requested, not when the list is built.
    scope: () => Promise.resolve({ logged_user_id: session.number('USER_ID') }),
    columns: [{ text: 'S.No', value: 'sno' }, { text: 'Action', value: 'actions' }, ...columns],
    narrowsByTyping: true,
    buttons,
  }
}

type Open = (document: ListedDocument) => unknown

export function quotationList(tab: PricedTab, open: Record<'view' | 'edit' | 'approve' | 'contract', Open>) {
  const view: RowButton<ListedDocument> = { ...VIEW, press: open.view }
  // Pending and Cancelled have no entry here, so they fall back to the View button alone.
  const buttons: Partial<Record<PricedTab, PageButton<ListedDocument>[]>> = {
    approved: [
      { ...view },
      {
        name: 'Create Contract',
        icon: mdiFileSign,
        color: 'primary',
        // The server may send more quotations than requested.
        when: ({ status }) => status !== NEW_QUOTATION,
        press: open.contract,
      },
    ],
    toapproved: [
      { ...view },
      { ...EDIT, press: open.edit },
      {
        name: 'Approve',
        icon: mdiCheckDecagramOutline,
        color: 'success',
        when: canDecide,
        press: open.approve,
      },
    ],
  }
  return listOf(
    'MR Quotation',
    tab,
    'MRQuotation',
    [{ text: 'Version', value: 'version' }],
    buttons[tab] ?? [{ ...VIEW, press: open.view }],
  )
}

/**
 * Contracts can only be viewed from these lists, even on the To be Approved tab.
 */
export const contractList = (tab: PricedTab, view: Open) =>
  listOf('MR Contract', tab, 'MRContract', [], [{ ...VIEW, press: view }])
