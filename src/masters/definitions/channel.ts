import { BACK, column, form, text } from '../engine/definition'
import {
  changedName,
  nameInEntity,
  newName,
  organisationMaster,
  organisationPlaces,
} from './organisation-master'

export const channel = organisationMaster({
  title: 'Channels',
  one: 'channel',
  table: 'channel',
  code: 'SCN_CHANNEL',
  places: organisationPlaces('channel'),
  columns: [column('Name', 'name')],
  export: { file: 'Channels', columns: [column('Name', 'name')] },
  add: form({
    heading: 'Add channel',
    fields: [
      text('name', 'Channel', { placeholder: 'Name', hint: '* required', required: 'Channel is required' }),
    ],
    check: newName('validate_channel'),
    taken: 'Channel Already Exist',
    dropsTaken: true,
    record: nameInEntity,
    afterCancel: BACK,
    report: (saved) => [...(saved ? [['savedChannel', saved.id] as const] : []), ['closechannel']],
    empties: 'after a save',
  }),
  edit: form({
    heading: 'Edit Channel',
    fields: [text('name', 'Channel', { placeholder: 'Channel', required: 'Channel is required' })],
    check: changedName('validate_channel_edit'),
    taken: 'Channel Already Exist',
    record: (values) => values,
  }),
  upload: {
    headings: ['Name'],
    address: 'channel_upload',
    taken: ' Channel already exist  ',
    done: ' Channel uploaded successfully  ',
  },
})
