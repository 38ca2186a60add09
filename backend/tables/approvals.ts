/*
 * Declares the approval settings, the steps that records go through, and delegations. An
 * `approval_process` row points to its setting through `approval_setting_id`, and to
 * `approval_list` again through `approved_seq`. The settings are edited on a screen, while the
 * steps are closed.
 */
import { table } from '../engine/schema'

/**
 * `setting_type` and `mr_flag` of `approval_list` are in neither `lists` nor `record`, and
 * `mr_approval_type` is only in `record`.
 */
export const approvals = {
  approval_list: table(
    `
    setting_type transaction_type level users_id[]>users condition_apply effective_from effective_to
    mr_approval_type mr_flag
  `,
    {
      screen: 'SCN_APPROVAL_LIST',
      title: 'level',
      same: { user_ids: 'users_id' },
      names: { name: 'level' },
      lists: 'transaction_type level users_id condition_apply effective_from effective_to',
      by: 'active',
      record: 'transaction_type users_id level condition_apply effective_from effective_to mr_approval_type',
    },
  ),
  // Has no plain calls: these rows are only written when a record is sent for approval or decided on.
  approval_process: table(
    `
    transaction_type transaction_type_id approval_setting_id>approval_list setting_type
    approval_condition level mr_transaction_type user_id>users approved_status approved_on approved_by
    approved_seq>approval_list open_seq round
  `,
    { closed: true },
  ),
  delegation: table(
    `
    department>department transaction delegation_type prepared_by[]>employee verifier[] approver[]
  `,
    { screen: 'SCN_FMS_DELEGATION' },
  ),
}
