/*
 * Defines the list of accounts and converts an account between the flat record of the server and
 * the nested `Account`. `toAccount` gathers the `b_` and `s_` fields into two addresses, and
 * `accountBody` spreads them out again. `MEMBERS` decides which plain fields are read and in which
 * order they are sent.
 */
import { $tenant } from '@/frame/requests/http'
import { notListed } from '@/kit/lists/not-listed'
import type { Attachment } from '@/kit/values/files'
import type { Id } from '@/kit/values/ids'
import { column } from '@/frame/masters/definition'
import { engagementMaster } from '../masters/engagement-master'
import { addressBody, toAddress, type Address } from './address'
import { attachmentBody } from './attachments'
import { toNumber } from './numbers'
import { accountScreens } from './screens'

/** Companies that the tenant does business with, or would like to. */
export const accounts = engagementMaster({
  title: 'Accounts',
  one: 'account',
  table: 'crm_account',
  wrapper: 'crm_accounts',
  client: $tenant,
  ...accountScreens,
  instead: () => notListed,
  columns: [
    column('Account', 'account_name'),
    column('Contact', 'contact_name'),
    { ...column('Phone', 'phone'), contact: 'phone' },
    { ...column('Email', 'email'), contact: 'email' },
  ],
})

/** The fields in the order in which they are sent. */
const MEMBERS = [
  'account_name',
  'contact_name',
  'phone',
  'email',
  'user_id',
  'bank_acc_no',
  'ifsc_no',
  'website',
  'industry',
  'stat_ref_no',
  'no_of_emp',
  'anual_revenue',
  'remarks',
] as const
type Choice = 'user_id' | 'industry'
type Amount = 'no_of_emp' | 'anual_revenue'

/**
 * A name added to `MEMBERS` becomes a `string | null` field unless it is also in `Choice` or
 * `Amount` and declared below.
 */
export interface Account extends Record<Exclude<(typeof MEMBERS)[number], Choice | Amount>, string | null> {
  /** The owner of the account. */
  user_id: Id | null
  industry: Id | null
  no_of_emp: string | number | null
  anual_revenue: string | number | null
  billing: Address
  shipping: Address
  attachment: Attachment[] | null
}

/**
 * A missing field becomes null, but '' and 0 stay. Without a record, the attachments start as an
 * empty list.
 */
export const toAccount = (record: Record<string, unknown> = { attachment: [] }) =>
  ({
    ...Object.fromEntries([...MEMBERS, 'attachment'].map((field) => [field, record[field] ?? null])),
    billing: toAddress(record, 'b_'),
    shipping: toAddress(record, 's_'),
  }) as Account

/**
 * The two amounts keep their place when overwritten, because a key holds its first position.
 * `attachment` is taken out and added last, after the addresses.
 */
export const accountBody = ({ billing, shipping, attachment, ...account }: Account) => ({
  ...account,
  no_of_emp: toNumber(account.no_of_emp),
  anual_revenue: toNumber(account.anual_revenue),
  ...addressBody({ b_: billing, s_: shipping }),
  attachment: attachmentBody(attachment),
})
