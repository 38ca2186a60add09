/*
 * Defines the platform owner's list of industries and derives a quick-add form from the same
 * definition, so both apply the same rules for names.
 */
import { column, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { platformForm, platformMaster, reportedInPopup, unique } from './platform-master'
import { platformScreens } from './screens'

/**
 * Only active industries are searched for the name, so the name of an inactive one can be used
 * again.
 */
const entered = {
  fields: [text('name', 'Name', { required: 'Name is required' })],
  buttons: ['Save', 'Close'] as [string, string],
  ...unique('industry?active=true'),
  taken: 'Industry Name already exists!',
  dropsTaken: true,
}

/**
 * Requests go to `industry`, but the record in their body is wrapped as `industries`.
 */
export const industry = platformMaster({
  title: 'Industry',
  one: 'industry',
  table: 'industry',
  listedOnly: true,
  wrapper: 'industries',
  activityFallback: true,
  ...platformScreens.industry,
  changed: reportedInPopup,
  columns: [column('Name', 'name')],
  add: platformForm({
    ...entered,
    heading: 'Add Industry',
    success: 'Industry added successfully!',
    report: idOr('saved', 'closed'),
  }),
  edit: platformForm({ ...entered, heading: 'Edit Industry', success: 'Industry updated successfully!' }),
})

export const IndustryAdd = quickAddForm(industry)
