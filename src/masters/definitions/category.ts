/*
 * Defines the category master, whose records belong to a subdivision chosen from the active ones.
 * The same two fields serve adding and editing, and the definition is reused for the quick-add
 * form. Uploaded rows carry just a name, so the subdivision comes from the forms alone.
 */
import { column, form, idAnd, pick, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import {
  activeRecords,
  organisationMaster,
  sameName,
  sameNameIfChanged,
} from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

const fields = [
  pick('subdivision_id', 'Select Subdivision', {
    from: activeRecords('subdivision'),
    required: 'Field is required',
  }),
  text('name', 'Category', { placeholder: 'Category', required: 'Field is required' }),
]

export const category = organisationMaster({
  title: 'Categories',
  one: 'category',
  table: 'category',
  ...organisationScreens.category,
  columns: [column('Name', 'name')],
  add: form({
    heading: 'Add Category',
    fields,
    check: sameName('validate_category'),
    taken: 'Category Already Exist',
    // Entity and creator come from the context rather than the form, and stand after the spread so
    // that a form value cannot replace them. The edit form has no such function and sends neither.
    record: (values, { entity, user }) => ({ ...values, created_by: user, entity }),
    stepsBack: 'after cancelling',
    report: idAnd('saveCat', 'closecat'),
  }),
  edit: form({
    heading: 'Edit Category',
    fields,
    check: sameNameIfChanged('validate_category'),
    taken: 'Category Already Exist',
  }),
  upload: {
    columns: [{ heading: 'Name', field: 'name', required: true }],
    address: 'category_upload',
    taken: ' Category already exist  ',
    done: ' Category uploaded successfully  ',
  },
})

export const CategoryAdd = quickAddForm(category)
