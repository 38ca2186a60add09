import { BACK, column, form, pick, text } from '../engine/definition'
import { quickAddForm } from '../engine/quick-add'
import { channel } from './channel'
import { activeRecords, newName, organisationMaster, otherName } from './organisation-master'

const fields = [
  text('name', 'Subchannel', { placeholder: 'Name', required: 'Sub Channel is required' }),
  pick('channel_id', 'Select Channel', {
    from: activeRecords('channel'),
    required: 'Channel is required',
    quickAdd: {
      form: quickAddForm(channel),
      saved: 'savedChannel',
      closed: 'closechannel',
      adds: 'Channel',
      code: 'SCN_CHANNEL',
    },
  }),
]

export const subchannel = organisationMaster({
  title: 'Sub-channels',
  one: 'sub-channel',
  table: 'sub_channels',
  wrapper: 'sub_channel',
  code: 'SCN_SUB_CHANNEL',
  places: {
    landing: { path: '/Subchannel', name: 'subchannel_landing' },
    add: { path: '/subchannel/add', name: 'subchannel_add' },
    edit: { path: '/subchannel/edit/:id', name: 'subchannel_edit' },
  },
  columns: [column('Name', 'name'), column('Channel', 'a')],
  inactiveColumns: [column('Name', 'name'), column('channel', 'a')],
  add: form({
    heading: 'Add Subchannel',
    fields,
    check: newName('validate_sub_channels'),
    taken: 'Sub Channel Already Exist',
    dropsTaken: true,
    record: (values, { entity }) => ({ ...values, entity }),
    afterSave: BACK,
    afterCancel: BACK,
    report: (saved) =>
      saved?.id && saved.channel_id
        ? [['saveSubchannel', { id: saved.id, ch_id: saved.channel_id }]]
        : [['closesub']],
    empties: 'always',
  }),
  edit: form({
    heading: 'Edit Subchannel',
    fields,
    check: otherName('validate_sub_channels'),
    taken: 'Sub Channel Already Exist',
    record: (values) => values,
  }),
  upload: {
    headings: ['Name'],
    address: 'sub_channels_upload',
    parent: {
      heading: 'Channel',
      table: 'channel',
      field: 'channel_id',
      missing: 'channel is not available',
    },
    taken: ' SubChannels already exist  ',
    done: ' SubChannel uploaded successfully  ',
  },
})
