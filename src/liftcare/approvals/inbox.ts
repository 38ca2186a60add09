/*
 * Maps each kind of transaction to the page where its records are approved. An entry gives the
 * route that its button depends on and a way to build the target from an inbox row: directly with
 * "to", or with the asynchronous "find" where the record must be read first.
 */
import type { RouteLocationRaw } from 'vue-router'
import type { TransactionType } from '@/approvals/kinds'
import { decisionPage } from '@/approvals/item-decision'
import type { InboxRow } from '@/approvals/own-turn'
import { decisionPlace } from '../contracts/purpose'
import { readContractRecord } from '../contracts/stored-contract'

/**
 * Builds an entry whose target has the record id as a route parameter and a fixed query. For
 * record 7, the "Lift" entry leads to "lift_edit" with id 7 and approve_flag "true".
 */
const page = (name: string, query: Record<string, string>) => ({
  name,
  to: ({ transaction_mstr_id: id }: InboxRow): RouteLocationRaw => ({ name, params: { id }, query }),
})

interface DecisionPage {
  /** The route on which the button depends. */
  name: string
  to?(row: InboxRow): RouteLocationRaw
  /** Finds the page if that depends on the record itself. */
  find?(row: InboxRow): Promise<RouteLocationRaw>
}

/** The pages on which records are approved. In the inbox itself, they can only be rejected. */
export const decisionPages: Record<TransactionType, DecisionPage> = {
  Customer: {
    name: 'customer_view',
    to: ({ transaction_mstr_id: id, proc_approval_id, proc_approval_setting_id }) => ({
      name: 'customer_view',
      params: { id },
      query: { approved_status: 'ToApprove', proc_approval_id, proc_approval_setting_id },
    }),
  },
  Lift: page('lift_edit', { approve_flag: 'true' }),
  MR: page('material_request_approval', {}),
  MRQuotation: { name: 'mr_quotation', to: () => ({ name: 'mr_quotation', query: { tab: 'toapproved' } }) },
  MRContract: {
    name: 'mr_contract_landing',
    // The row is not used here, so the link opens the tab and not a particular record.
    to: () => ({ name: 'mr_contract_landing', query: { tab: 'toapproved' } }),
  },
  Quotation: page('quotation_edit', { approve_flag: 'true' }),
  Contract: {
    name: 'contract_view',
    // The row alone does not determine the place, so the contract is read each time this is
    // called, and a failed read rejects the promise.
    async find({ transaction_mstr_id: id }) {
      return decisionPlace(id, await readContractRecord(id))
    },
  },
  Receipt: {
    name: 'receipt_edit_approval',
    to: ({ transaction_mstr_id: id }) => ({
      name: 'receipt_edit_approval',
      params: { id },
      query: { receipt_id: id },
    }),
  },
  Billing: {
    name: 'billing_landing',
    // The record id travels in the query as "bill", beside the tab, and not as a route parameter.
    to: ({ transaction_mstr_id: bill }) => ({ name: 'billing_landing', query: { tab: 'raised_bill', bill } }),
  },
  ItemMaster: {
    name: 'item_mstr_edit',
    to: ({ transaction_mstr_id: id, proc_approved_status, ...row }) =>
      decisionPage({ id, ...row }, proc_approved_status),
  },
}
