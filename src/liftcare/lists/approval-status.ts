import type { Column } from '@/kit/lists/record-rows'

interface Approvable {
  /** The approvers of the record, and how many of them have approved. */
  approval_process?: readonly unknown[] | null
  approved_count?: number | null
}

export const approvedText = ({ approval_process: steps, approved_count }: Approvable) =>
  steps?.length ? `${approved_count ?? 0} of ${steps.length} approved` : ''

/** The column that shows how many approvers have approved: with icons in lists, as text in workbooks. */
export const approvalStatus: Column<Approvable> = {
  text: 'Authorization Status',
  value: 'approval_process',
  format: (_, row) => approvedText(row),
}
