import type { Id } from '@/kit/values/ids'
import { readNames } from './names'

/** Details of a rejected or returned record, as far as the server sends them. */
export interface Refusal {
  status: string
  reason?: string | null
  by?: string | null
  on?: string | null
}

interface Refused {
  status: string
  reason_for_rejection?: string | null
  rejected_on?: string | null
  resubmitted_on?: string | null
}

interface Listed {
  rejected_name?: string | null
  resubmitted_name?: string | null
}

/** Returns why a record was rejected or sent back. The list of records contains the name of the approver. */
export async function refusalOf(
  record: Refused,
  isRejected: boolean,
  readListed: () => Promise<readonly Listed[]>,
): Promise<Refusal> {
  const [listed] = await readListed().catch(() => [])
  const { status, reason_for_rejection, rejected_on, resubmitted_on } = record
  return isRejected
    ? { status, reason: reason_for_rejection, by: listed?.rejected_name, on: rejected_on }
    : { status, reason: reason_for_rejection, by: listed?.resubmitted_name, on: resubmitted_on }
}

/** The fields of a record that describe its rejection, with the approver's id. */
export interface RejectedRecord {
  status: string | null
  reason_for_rejection?: string | null
  rejected_by?: Id | null
  rejected_on?: string | null
}

export async function rejectionOf(record: RejectedRecord): Promise<Refusal> {
  const { status, reason_for_rejection, rejected_by, rejected_on } = record
  const [by] = await readNames([rejected_by])
  return { status: status ?? '', reason: reason_for_rejection, by, on: rejected_on }
}
