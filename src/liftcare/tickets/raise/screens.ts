/** The screens on which customer comments are added. */
export const customerCommentScreens = {
  code: 'SCN_FMS_TICKETS',
  places: {
    landing: { path: '/fms_ticket_add', name: 'raise_fms_ticket' },
    add: { path: '/customer_comment_add', name: 'customer_comment_add' },
  },
}
