import { $tenant } from '@/frame/requests/http'
import { column, text } from '@/frame/masters/definition'
import { platformForm, platformMaster } from './platform-master'
import { platformScreens } from './screens'

const entered = {
  fields: [
    text('name', 'Feature Name', { placeholder: 'Feature Name' }),
    text('code', 'Feature Code', { placeholder: 'Feature Code' }),
  ],
  ready: () => true,
}

/** The features that tenants can allow for their roles in addition to screens. Tenants load the same list. */
export const feature = platformMaster({
  title: 'Features',
  one: 'feature',
  table: 'features',
  activityFallback: true,
  client: $tenant,
  ...platformScreens.feature,
  columns: [column('Name', 'name'), column('Code', 'code')],
  add: platformForm({ ...entered, heading: 'Add Feature' }),
  edit: platformForm({ ...entered, heading: 'Edit Feature' }),
})
