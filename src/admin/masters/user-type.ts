import { $papi } from '@/frame/requests/http'
import { column, text } from '@/frame/masters/definition'
import { platformForm, platformMaster } from './platform-master'
import { platformScreens } from './screens'

const fields = [
  text('code', 'Code', { placeholder: 'ADMIN', required: 'Code is required' }),
  text('name', 'Name', { required: 'Name is required' }),
]

/** The roles of the common users; what each may do is set at "Common rights". */
export const userType = platformMaster({
  title: 'User types',
  one: 'user type',
  table: 'usertypes',
  client: $papi,
  ...platformScreens.userType,
  columns: [column('Code', 'code'), column('Name', 'name')],
  add: platformForm({ heading: 'Add User Type', fields }),
  edit: platformForm({ heading: 'Edit User Type', fields }),
})
