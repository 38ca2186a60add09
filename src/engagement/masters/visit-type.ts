/*
 * Defines the master list for visit types, with an add and an edit form, and turns the definition
 * into a form that another form can open to add a visit type.
 */
import { othersOfSameName, sameName } from '@/frame/masters/groups/organisation-master'
import { column, form, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { engagementMaster } from './engagement-master'
import { engagementScreens } from './screens'

const fields = [text('name', 'Name', { placeholder: 'Name', required: 'Visittype is required' })]

/**
 * Only the add form has a `report`, whose two names are repeated in the `quickAdd` of
 * purpose-of-meeting.ts. Change them in both places.
 */
export const visitType = engagementMaster({
  title: 'Visit types',
  one: 'visit type',
  table: 'visittype',
  ...engagementScreens.visitType,
  columns: [column('Name', 'name')],
  add: form({
    heading: 'Type of Visit - Add',
    fields,
    check: sameName('validate_visittype'),
    taken: 'visittype Already Exist',
    stepsBack: 'after cancelling',
    report: idOr('VisitSonSave', 'closedvisit'),
  }),
  edit: form({
    heading: 'Type of Visit - Edit',
    fields,
    check: othersOfSameName('validate_visittype'),
    taken: 'Visittype Already Exist',
    stepsBack: 'after cancelling',
  }),
})

export const Visittype = quickAddForm(visitType)
