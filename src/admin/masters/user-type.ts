import { $papi } from '@/frame/requests/http'
import { column, text } from '@/frame/masters/definition'
import { platformForm, platformMaster, unique } from './platform-master'
import { platformScreens } from './screens'

const entered = {
  fields: [
    text('code', 'Code', { placeholder: 'ADMIN', required: 'Code is required' }),
    text('name', 'Name', { required: 'Name is required' }),
  ],
  // The code decides what the users of a type may do, so even an inactive type keeps its code.
  ...unique('usertypes', { field: 'code' }),
  taken: 'User Type Code already exists!',
  dropsTaken: 'code' as const,
}

/** The types of common users. What each type may do is set on the page "Common Rights". */
export const userType = platformMaster({
  title: 'User types',
  one: 'user type',
  table: 'usertypes',
  client: $papi,
  ...platformScreens.userType,
  columns: [column('Code', 'code'), column('Name', 'name')],
  add: platformForm({ ...entered, heading: 'Add User Type' }),
  edit: platformForm({ ...entered, heading: 'Edit User Type' }),
})
