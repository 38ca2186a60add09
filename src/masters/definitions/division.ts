/*
 * Describes the division master, whose single field `name` serves the list, both forms and the
 * upload. The definition is also passed to `quickAddForm` for use inside other pages.
 */
import { column, form, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { organisationMaster, othersOfSameName, sameName } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

const fields = [text('name', 'Division', { placeholder: 'Division', required: 'Division is required' })]

/**
 * The two lookups share an address but not a rule: adding asks whether the name exists at all,
 * editing asks about other records. `idOr` picks the event for the host page: the first name with
 * the new id, or the second if nothing was saved.
 */
export const division = organisationMaster({
  title: 'Divisions',
  one: 'division',
  table: 'division',
  ...organisationScreens.division,
  columns: [column('Division', 'name')],
  add: form({
    heading: 'Add Division',
    fields,
    check: sameName('validate_division'),
    taken: 'Division Already Exist',
    stepsBack: 'always',
    report: idOr('DivSonSave', 'closediv'),
  }),
  edit: form({
    heading: 'Edit division',
    fields,
    check: othersOfSameName('validate_division'),
    taken: 'Division Already Exist',
    stepsBack: 'after cancelling',
  }),
  upload: {
    columns: [{ heading: 'Name', field: 'name', required: true }],
    address: 'division_upload',
    taken: ' Division already exist  ',
    done: ' Division uploaded successfully  ',
  },
})

export const Division = quickAddForm(division)
