import type { Column } from '@/kit/lists/record-rows'

interface Approvable {
  /** Who has to approve it, and how many have. */
  approval_process?: readonly unknown[] | null
  approved_count?: number | null
}

export const approvedText = ({ approval_process: steps, approved_count }: Approvable) =>
  steps?.length ? `${approved_count ?? 0} of ${steps.length} approved` : ''

/** How far a record has come in its approval: shown as marks, and written out in workbooks. */
export const approvalStatus: Column<Approvable> = {
  text: 'Authorization Status',
  value: 'approval_process',
  format: (_, row) => approvedText(row),
}
