/*
 * Describes the region master: a list, two forms and an upload around one name field, plus the
 * form that `quickAddForm` makes of it for other pages.
 */
import { column, form, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { organisationMaster, othersOfSameName, sameName } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

/**
 * Shared by both forms; the add form puts a hint on top of it.
 */
const label = { placeholder: 'Name', required: 'Region is required' }

/**
 * Editing asks about other regions of the same name, so a region may keep its own. The upload
 * expects the heading `Region`, where the other name-only uploads expect `Name`.
 */
export const region = organisationMaster({
  title: 'Regions',
  one: 'region',
  table: 'region',
  ...organisationScreens.region,
  columns: [column('Region', 'name')],
  add: form({
    heading: 'Add Region',
    fields: [text('name', 'Region', { ...label, hint: '* required' })],
    check: sameName('validate_region'),
    taken: 'Region Already Exist',
    stepsBack: 'after cancelling',
    report: idOr('savedReg', 'closeregion'),
  }),
  edit: form({
    heading: 'Edit Region',
    fields: [text('name', 'Region', label)],
    check: othersOfSameName('validate_region'),
    taken: 'Region Already Exist',
    stepsBack: 'after cancelling',
  }),
  upload: {
    columns: [{ heading: 'Region', field: 'name', required: true }],
    address: 'region_upload',
    taken: ' Region already exist  ',
    done: ' Region uploaded successfully  ',
  },
})

export const RegionAdd = quickAddForm(region)
