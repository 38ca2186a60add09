import { $tenant } from '@/frame/http'
import type { Attachment } from '@/kit/values/files'
import type { Id } from '@/kit/values/ids'
import { column } from '@/frame/masters/definition'
import { engagementMaster } from '../masters/engagement-master'
import { addressBody, toAddress, type Address } from './address'
import { attachmentBody } from './attachments'
import { toNumber } from './numbers'
import { accountScreens } from './screens'

/** Companies with which the tenant does business, or would like to. */
export const accounts = engagementMaster({
  title: 'Accounts',
  one: 'account',
  table: 'crm_account',
  wrapper: 'crm_accounts',
  client: $tenant,
  ...accountScreens,
  columns: [
    column('Account', 'account_name'),
    column('Contact', 'contact_name'),
    column('Phone', 'phone'),
    column('Email', 'email'),
  ],
})

const TEXTS = [
  'account_name',
  'contact_name',
  'phone',
  'email',
  'bank_acc_no',
  'ifsc_no',
  'website',
  'stat_ref_no',
  'remarks',
] as const

export interface Account extends Record<(typeof TEXTS)[number], string | null> {
  /** The owner. */
  user_id: Id | null
  industry: Id | null
  no_of_emp: string | number | null
  anual_revenue: string | number | null
  billing: Address
  shipping: Address
  attachment: Attachment[] | null
}

export const toAccount = (record: Record<string, unknown> = { attachment: [] }) =>
  ({
    ...Object.fromEntries(
      [...TEXTS, 'user_id', 'industry', 'no_of_emp', 'anual_revenue', 'attachment'].map((field) => [
        field,
        record[field] ?? null,
      ]),
    ),
    billing: toAddress(record, 'b_'),
    shipping: toAddress(record, 's_'),
  }) as Account

export const accountBody = ({ billing, shipping, ...account }: Account) => ({
  ...account,
  no_of_emp: toNumber(account.no_of_emp),
  anual_revenue: toNumber(account.anual_revenue),
  ...addressBody(billing, 'b_'),
  ...addressBody(shipping, 's_'),
  attachment: attachmentBody(account.attachment),
})
