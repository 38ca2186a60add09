/*
 * Defines the part masters as plain calls of nameMaster, each giving the table, the name field,
 * its messages and the address that looks a name up. The matching entry of partScreens is spread
 * into each definition. Keys written after the spread win over it, and those written before it,
 * such as title and table, would lose.
 */
import { column } from '@/frame/masters/definition'
import { nameMaster, unusedFields } from '@/frame/masters/groups/name-master'
import { partScreens } from './screens'

// The masters for makes and models of lift parts.

const mainDriveMake = nameMaster({
  title: 'Main Drive Make',
  table: 'maindrive_make_mstr',
  ...partScreens.mainDriveMake,
  field: 'make',
  label: 'Make',
  required: 'Name is required',
  check: 'validate_maindrive/',
  unused: unusedFields('mid'),
})

/**
 * inactiveColumns follows the spread, so it applies even if partScreens sets that key as well.
 */
const motorMake = nameMaster({
  title: 'Motor Make',
  table: 'motor_make_mstr',
  ...partScreens.motorMake,
  inactiveColumns: [column('make', 'make')],
  field: 'make',
  label: 'Make',
  required: 'Name is required',
  check: 'validate_motor/',
})

const doorDriveMake = nameMaster({
  title: 'Door Drive',
  table: 'doordrive_make_mstr',
  ...partScreens.doorDriveMake,
  recordTitle: 'Door Drive Make',
  field: 'make',
  label: 'Make',
  required: 'make is required',
  keepsBlanks: true,
  check: 'validate_doordrive/',
  checkOthers: 'validate_doordrive_id/',
  edit: {
    // Replaces the record that an edit sends. The name goes out untrimmed, and the otherwise
    // unused columns are copied from the loaded record, so saving a new name does not reset them.
    record: ({ make }, { loaded }) => ({
      active: true,
      make,
      ...Object.fromEntries(unusedFields('mid').map((key) => [key, loaded[key]])),
      entity_id: loaded.entity_id,
    }),
  },
})

const encoderMake = nameMaster({
  title: 'Encoder Make',
  table: 'encoder_make_mstr',
  ...partScreens.encoderMake,
  field: 'make',
  label: 'Make',
  required: 'make is required',
  check: 'validate_encoder_make/',
  unused: unusedFields('mid'),
})

const encoderModel = nameMaster({
  title: 'Encoder model',
  table: 'encoder_model_mstr',
  ...partScreens.encoderModel,
  recordTitle: 'Encoder Model',
  field: 'model',
  label: 'Model',
  required: 'model is required',
  check: 'validate_model/',
  unused: unusedFields('mid'),
})

/**
 * With keepsBlanks, the name of a new record is stored with the spaces typed around it.
 */
const machgearMake = nameMaster({
  title: 'Machgear Make',
  table: 'machgear_make_mstr',
  ...partScreens.machgearMake,
  field: 'make',
  label: 'Make',
  required: 'Name is required',
  check: 'validate_machgear/',
  unused: unusedFields('mid'),
  keepsBlanks: true,
})

const inverterMake = nameMaster({
  title: 'Inverter Make',
  table: 'inverter_make_mstr',
  ...partScreens.inverterMake,
  field: 'make',
  label: 'Make',
  required: 'Make is required',
  check: 'validate_inverter/',
  unused: unusedFields('mid'),
})

/**
 * Adding " A " sends the make " A " with mid as null; editing sends the trimmed "A" and leaves mid
 * out.
 */
const carOperatorMake = nameMaster({
  title: 'Car Operator Make',
  table: 'caroprtr_make_mstr',
  ...partScreens.carOperatorMake,
  inactiveColumns: [column('make', 'make')],
  field: 'make',
  label: 'Make',
  required: 'make is required',
  check: 'validate_caroprtr/',
  unused: unusedFields('mid'),
  keepsBlanks: true,
  add: { buttons: ['ADD', 'Cancel'] },
})

const landingDisplay = nameMaster({
  title: 'Landing Display',
  table: 'landing_display_mstr',
  ...partScreens.landingDisplay,
  field: 'make',
  label: 'Make',
  required: 'Make is required',
  check: 'validate_landing/',
  unused: unusedFields('mid'),
})

/**
 * name-masters.test.ts runs every master listed here. One with keepsBlanks also needs its table in
 * KEEPS_BLANKS there, otherwise the test expects a trimmed name.
 */
export const partMasters = {
  mainDriveMake,
  motorMake,
  doorDriveMake,
  encoderMake,
  encoderModel,
  machgearMake,
  inverterMake,
  carOperatorMake,
  landingDisplay,
}
