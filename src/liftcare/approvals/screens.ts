import { screensOf } from '../screens-of'

/** The screens for approvals, approval levels and delegations. */
export const approvalScreens = [
  ...screensOf('SCN_APPROVAL_INBOX', [
    ['/approval_inbox', 'approval_inbox', 'landing', () => import('./ApprovalInbox.vue')],
    ['/approval', 'approval_page', 'landing', () => import('./ApprovalPage.vue')],
  ]),
  ...screensOf('SCN_APPROVAL_LIST', [
    ['/approval_list', 'approval_list_landing', 'landing', () => import('./ApprovalListLanding.vue')],
    ['/approval_list/add', 'approval_list_add', 'add_screen', () => import('./ApprovalListForm.vue')],
    ['/approval_list/edit/:id', 'approval_list_edit', 'edit_screen', () => import('./ApprovalListForm.vue')],
  ]),
  ...screensOf('SCN_FMS_DELEGATION', [
    ['/Delegation_mstr', 'delegation_landing', 'landing', () => import('./DelegationLanding.vue')],
    ['/Delegation_mstr/add', 'delegation_form', 'add_screen', () => import('./DelegationForm.vue')],
    ['/Delegation_mstr/edit/:id', 'delegation_edit', 'edit_screen', () => import('./DelegationForm.vue')],
  ]),
]
