import { BACK, column, form, pick, text } from '../engine/definition'
import {
  activeRecords,
  newName,
  organisationMaster,
  organisationPlaces,
  otherName,
} from './organisation-master'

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
  code: 'SCN_CATEGORY',
  places: organisationPlaces('category'),
  columns: [column('Name', 'name')],
  add: form({
    heading: 'Add Category',
    fields,
    check: newName('validate_category'),
    taken: 'Category Already Exist',
    dropsTaken: true,
    record: (values, { entity, user }) => ({ ...values, created_by: user, entity }),
    afterCancel: BACK,
    report: (saved) => [...(saved ? [['saveCat', saved.id] as const] : []), ['closecat']],
  }),
  edit: form({
    heading: 'Edit Category',
    fields,
    check: otherName('validate_category'),
    taken: 'Category Already Exist',
    record: (values) => values,
  }),
  upload: {
    headings: ['Name'],
    address: 'category_upload',
    taken: ' Category already exist  ',
    done: ' Category uploaded successfully  ',
  },
})
