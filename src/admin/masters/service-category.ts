/*
 * Defines the list of service categories and its forms for adding and editing, which share their
 * fields and checks through `entered`. The quick-add form is built from the same definition, so a
 * change to the definition has to suit both the list and that form.
 */
import { column, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { platformForm, platformMaster, reportedInPopup } from './platform-master'
import { platformScreens } from './screens'

const entered = {
  fields: [text('name', 'Name', { placeholder: 'Name' }), text('description', 'Description')],
  ready: () => true,
  // A name of spaces only counts as missing, because `trim` leaves an empty string. The
  // description may stay empty.
  lacks: ({ name }: { name: string }) => (name.trim() ? null : 'Please fill all the Fields!'),
}

/** The categories of ticket templates. */
export const serviceCategory = platformMaster({
  title: 'Service categories',
  one: 'service category',
  table: 'tbl_tkt_service',
  activityFallback: true,
  listedOnly: true,
  ...platformScreens.serviceCategory,
  changed: reportedInPopup,
  columns: [column('Name', 'name'), column('Description', 'description')],
  add: platformForm({
    ...entered,
    heading: 'Add Service Category',
    success: 'Service added successfully!',
    report: idOr('saved', 'closed'),
  }),
  edit: platformForm({
    ...entered,
    heading: 'Edit Service Category',
    success: 'Service updated successfully!',
  }),
})

export const ServiceCategoryAdd = quickAddForm(serviceCategory)
