/*
 * Defines the renewal type master with its list column and separate add and edit forms. Both forms
 * look the name up and trim it before saving, but they build different records.
 */
import { alphaNuemericSpace } from '@/frame/screen-functions'
import { path } from '@/kit/path'
import { column, form, text } from '@/masters/engine/definition'
import { liftMaster } from './lift-master'

export const renewalType = liftMaster({
  title: 'Renewal Type',
  one: 'renewal type',
  table: 'renewal_type_mstr',
  code: 'SCN_FMS_RENEWAL_TYPE',
  columns: [column('Renewal Type', 'renewaltype')],
  add: form({
    heading: 'Add Renewal Type',
    fields: [
      text('renewaltype', 'Renewal Type', {
        hint: '* required',
        required: 'Name is required',
        keys: alphaNuemericSpace,
      }),
    ],
    buttons: ['add', 'Cancel'],
    checksFirst: true,
    check: ({ renewaltype }) => path`validate_renewal/?renewaltype=${renewaltype}`,
    taken: 'Name is exists!',
    // A new record takes its entity from the session and sends the unused columns as null.
    record: ({ renewaltype }, { entity }) => ({
      active: true,
      renewaltype: renewaltype.trim(),
      createddt: null,
      deletedt: null,
      editdt: null,
      rid: null,
      entity,
      isdel: null,
    }),
  }),
  edit: form({
    heading: 'Edit Renewal Type',
    fields: [text('renewaltype', 'Renewal Type', { hint: '* required', required: 'Name is required' })],
    buttons: ['update', 'Cancel'],
    checksFirst: true,
    // The id goes along so that the server can tell the edited record from another one with the
    // same name.
    check: ({ renewaltype }, { id }) => path`validate_renewal/?renewaltype=${renewaltype}&id=${id}`,
    taken: 'Name is exists!',
    // Keeps the entity of the loaded record: " Yearly " becomes "Yearly" under the same entity_id.
    record: ({ renewaltype }, { loaded }) => ({
      active: true,
      renewaltype: renewaltype.trim(),
      entity_id: loaded.entity_id,
    }),
  }),
})
