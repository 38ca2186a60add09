/*
 * Defines the channel master, a record with a name as its single form field, and derives the
 * quick-add form from it.
 */
import { column, form, idAnd, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { organisationMaster, othersOfSameName, sameName } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

/**
 * The two forms declare their name field separately because hint and placeholder differ, so a new
 * rule for the name has to be added to both. Their duplicate checks also use different addresses,
 * one for adding and one for editing.
 */
export const channel = organisationMaster({
  title: 'Channels',
  one: 'channel',
  table: 'channel',
  ...organisationScreens.channel,
  columns: [column('Name', 'name')],
  export: { file: 'Channels', columns: [column('Name', 'name')] },
  add: form({
    heading: 'Add channel',
    fields: [
      text('name', 'Channel', { placeholder: 'Name', hint: '* required', required: 'Channel is required' }),
    ],
    check: sameName('validate_channel'),
    taken: 'Channel Already Exist',
    stepsBack: 'after cancelling',
    report: idAnd('savedChannel', 'closechannel'),
    empties: 'after a save',
  }),
  edit: form({
    heading: 'Edit Channel',
    fields: [text('name', 'Channel', { placeholder: 'Channel', required: 'Channel is required' })],
    check: othersOfSameName('validate_channel_edit'),
    taken: 'Channel Already Exist',
  }),
  upload: {
    columns: [{ heading: 'Name', field: 'name', required: true }],
    address: 'channel_upload',
    taken: ' Channel already exist  ',
    done: ' Channel uploaded successfully  ',
  },
})

export const Channel = quickAddForm(channel)
