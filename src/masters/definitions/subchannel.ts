/*
 * Describes the sub-channel master: a name under a parent channel, with add and edit forms, list
 * columns and a sheet upload. The forms share one field list but differ in their name check, since
 * an edit may keep the name it already has. The quick-add form at the end is derived from the same
 * definition, so changes to the master reach it as well.
 */
import { column, form, pick, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { Channel } from './channel'
import {
  activeRecords,
  organisationMaster,
  sameName,
  sameNameIfChanged,
} from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

/**
 * The channel picker can also open the channel form for a missing parent; the names under quickAdd
 * are the events and labels of that exchange.
 */
const fields = [
  text('name', 'Subchannel', { placeholder: 'Name', required: 'Sub Channel is required' }),
  pick('channel_id', 'Select Channel', {
    from: activeRecords('channel'),
    required: 'Channel is required',
    quickAdd: {
      form: Channel,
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
  ...organisationScreens.subchannel,
  columns: [column('Name', 'name'), column('Channel', 'a')],
  inactiveColumns: [column('Name', 'name'), column('channel', 'a')],
  add: form({
    heading: 'Add Subchannel',
    fields,
    check: sameName('validate_sub_channels'),
    taken: 'Sub Channel Already Exist',
    stepsBack: 'always',
    // A saved record { id: 9, channel_id: 4 } reports saveSubchannel with { id: 9, ch_id: 4 }. No
    // record, or one without a channel, reports closesub and carries no data.
    report: (saved) =>
      saved?.channel_id ? [['saveSubchannel', { id: saved.id, ch_id: saved.channel_id }]] : [['closesub']],
    empties: 'always',
  }),
  edit: form({
    heading: 'Edit Subchannel',
    fields,
    check: sameNameIfChanged('validate_sub_channels'),
    taken: 'Sub Channel Already Exist',
  }),
  upload: {
    columns: [
      { heading: 'Name', field: 'name', required: true },
      {
        heading: 'Channel',
        field: 'channel_id',
        parent: { table: 'channel', missing: 'channel is not available' },
      },
    ],
    address: 'sub_channels_upload',
    taken: ' SubChannels already exist  ',
    done: ' SubChannel uploaded successfully  ',
  },
})

export const SubchannelAdd = quickAddForm(subchannel)
