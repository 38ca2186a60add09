import { quickAddForm } from '@/frame/masters/quick-add'
import { alphaNuemericSpace } from '@/kit/fields/key-filters'
import { sharedTableMaster } from '../../masters/shared-table-master'
import { customerCommentScreens } from './screens'

/** The customer comments that can be chosen when a ticket is raised. */
export const customerComment = sharedTableMaster({
  title: 'Customer Comment',
  ...customerCommentScreens,
  type: 'Customercomment',
  list: 'get_Customercomment_data',
  label: 'Customer Comment',
  required: 'Customer Comment is required',
  add: {
    takenIn: 'popup',
    input: { keys: alphaNuemericSpace },
    // Drops the characters that cannot be typed in this form.
    preset: ({ comment = '' }) => ({ name: String(comment).replace(/[^\p{L}\p{M}\p{N} ]/gu, '') }),
  },
})

export const CustomerCommentAdd = quickAddForm(customerComment)
