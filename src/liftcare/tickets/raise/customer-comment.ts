/*
 * Describes the list of customer comments as a shared table master, and derives from it the form
 * that adds a missing one.
 */
import { quickAddForm } from '@/frame/masters/quick-add'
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
    input: { keys: undefined },
    // Text passed as `comment` becomes the name of the new entry; without it, the name starts
    // empty.
    preset: ({ comment = '' }) => ({ name: String(comment) }),
  },
})

export const CustomerCommentAdd = quickAddForm(customerComment)
