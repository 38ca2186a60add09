/*
 * Defines the master list for purposes of meeting: its columns, its add form and the places where
 * its pages live. Each purpose can be tied to a visit type, which is picked from the active ones
 * or created on the spot in the form that visit-type.ts exports.
 */
import { activeRecords, sameName } from '@/frame/masters/groups/organisation-master'
import { closing, column, form, pick, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { engagementMaster } from './engagement-master'
import { engagementScreens } from './screens'
import { Visittype } from './visit-type'

/**
 * The `saved` and `closed` names must equal those the add form of visit types passes to `idOr`.
 * There is no edit form here, matching the screens entry, which has no edit place.
 */
export const purposeOfMeeting = engagementMaster({
  title: 'Purposes of meeting',
  one: 'purpose of meeting',
  table: 'purposeofmeeting',
  wrapper: 'purpose_of_meeting',
  ...engagementScreens.purposeOfMeeting,
  columns: [column('Name', 'name'), column('Visit Type', 'visittype_name')],
  add: form({
    heading: 'Add Purpose Of Meeting',
    fields: [
      text('name', 'Purpose', { placeholder: 'Name', required: 'PurposeOfMeeting is required' }),
      pick('visittype_id', 'Select Visittype', {
        from: activeRecords('visittype'),
        quickAdd: {
          form: Visittype,
          saved: 'VisitSonSave',
          closed: 'closedvisit',
          adds: 'Visit type',
          code: 'SCN_BRANCH',
        },
      }),
    ],
    check: sameName('validate_purposeofmeeting'),
    taken: 'PurposeOfMeeting Already Exist',
    report: closing('closepurposeofmeeting'),
  }),
})

export const PurposeOfMeetingAdd = quickAddForm(purposeOfMeeting)
