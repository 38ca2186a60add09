/*
 * Defines each kind of lift name once and derives from it a master for the pages, a quick-add form
 * for the lift form, or both. Seven masters have both; `machineRoomPosition` has no quick-add
 * form, and `operationType` is exported only as one. Most definitions name a table, a field and an
 * address that checks the name, with the settings from `liftClassScreens` spread between them, so
 * that later keys win. Names checked as part of the path need their own `check` functions, which
 * encode the name, and `freeName` supplies these for two of the add forms.
 */
import { path } from '@/kit/requests/path'
import { comparable } from '@/kit/values/same-text'
import { column } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { quickAddNameMaster, nameMaster, notBlank, type NameForm } from '@/frame/masters/groups/name-master'
import { sharedTableMaster } from './shared-table-master'
import { liftClassScreens } from './screens'

// The masters that classify lifts. The lift form can add missing entries in a dialog.

const liftMake = quickAddNameMaster({
  title: 'Lift Make',
  table: 'lift_make_mstr',
  ...liftClassScreens.liftMake,
  field: 'liftmake',
  label: 'Lift Make',
  required: 'liftmake is required',
  check: 'validate_lift_make/',
})

/**
 * Only the add form sets `trimmed`: ' goods ' is then checked and reported as 'goods', whereas the
 * lift make above keeps the spaces that were typed.
 */
const liftType = quickAddNameMaster({
  title: 'Lift Type',
  table: 'lift_type_mstr',
  ...liftClassScreens.liftType,
  field: 'lifttype',
  label: 'Lift Type',
  required: 'Lift Type is required',
  check: 'validate_lift_type/',
  add: { input: { trimmed: true } },
})

const liftCategory = quickAddNameMaster({
  title: 'Lift Category',
  table: 'lift_category_mstr',
  ...liftClassScreens.liftCategory,
  field: 'liftcatg',
  label: 'Lift Category',
  required: 'Lift category is required',
  check: 'validate_lift_catg/',
})

/**
 * The edit form has its own message for an empty name, 'dtype is required', while the add form
 * says 'Required field'.
 */
const driveType = quickAddNameMaster({
  title: 'Drive Type',
  table: 'drive_type_mstr',
  ...liftClassScreens.driveType,
  field: 'dtype',
  label: 'Drive Type',
  required: 'Required field',
  check: 'validate_drive/',
  checkOthers: 'validate_drive_id/',
  edit: { input: { required: 'dtype is required' } },
})

const controller = quickAddNameMaster({
  title: 'Controller',
  table: 'controller_mstr',
  ...liftClassScreens.controller,
  inactiveColumns: [column('controller', 'controller')],
  field: 'controller',
  label: 'Controller',
  required: 'controller is required',
  check: 'validate_controller/',
  add: { buttons: ['Add', 'Cancel'] },
})

/** Returns the form for names that can contain any character and are checked as part of the path. */
const freeName = (table: string, required: string): NameForm<'name'> => ({
  input: { placeholder: 'Name', keys: undefined, rule: notBlank(required) },
  buttons: ['Add', 'Cancel'],
  locksOnMessage: true,
  // For `call_function_type` the address begins with `validate_call_function_type/`. The table
  // also passes through `path`, but encoding leaves letters and underscores as they are. A slash
  // in the name is encoded and so does not start another segment, and `notBlank` keeps the last
  // segment from being empty.
  check: ({ name }) => path`validate_${table}/${comparable(name)}`,
  record: ({ name }, { entity }) => ({ name, entity }),
})

const callFunctionType = quickAddNameMaster({
  title: 'Call Function Type',
  table: 'call_function_type',
  activityFallback: true,
  ...liftClassScreens.callFunctionType,
  field: 'name',
  label: 'Call Function Type',
  required: 'Call Function Type is required',
  add: freeName('call_function_type', 'Call Function Type is required'),
  edit: {
    input: { placeholder: 'Name' },
    buttons: ['Update', 'Cancel'],
    locksOnMessage: true,
    checksFirst: false,
    // The id follows the name as a segment of its own: 'Door call' in record 5 gives
    // `validate_call_function_type_edit/Door%20call/5`.
    check: ({ name }, { id }) => path`validate_call_function_type_edit/${name}/${id}`,
    taken: 'Call Function Type Already Exist',
    // Only the name is sent when editing; the entity is sent when the record is added, by
    // `freeName`.
    record: ({ name }) => ({ name }),
    stepsBack: 'after cancelling',
  },
})

/** Used only by the lift form, so it has no list page. */
const operationType = quickAddNameMaster({
  title: 'Operation Type',
  table: 'operation_type',
  code: 'SCN_FMS_LIFT',
  field: 'name',
  label: 'Operation Type',
  required: 'Operation Type is required',
  add: freeName('operation_type', 'Operation Type is required'),
})

const machineRoomPosition = nameMaster({
  title: 'Machine Room Position',
  table: 'machine_room_position',
  activityFallback: true,
  ...liftClassScreens.machineRoomPosition,
  field: 'name',
  label: 'Machine Room Position',
  required: 'Machine Room Position is required',
  add: {
    input: { placeholder: 'Name', keys: undefined, trimmed: true },
    buttons: ['Add', 'Cancel'],
    checksFirst: false,
    // This check ignores one record by its id. A new record has none, so it sends 0.
    check: ({ name }) => path`validate_machine_room_position_edit/${name}/0`,
    taken: 'Machine Room Position Already Exist',
    // The input of the add form is `trimmed`, so the name can be sent as it is. The edit form does
    // not set this, and therefore trims the name in its own `record`.
    record: ({ name }, { entity }) => ({ active: true, name, entity }),
  },
  edit: {
    input: { placeholder: 'Name' },
    buttons: ['Update', 'Cancel'],
    locksOnMessage: true,
    checksFirst: false,
    // The same address as for adding, but with the id of the edited record, which the check then
    // ignores. Record 2 can thus keep its name 'Top' (`/Top/2`), while a new 'Top' (`/Top/0`) is
    // compared with all records.
    check: ({ name }, { id }) => path`validate_machine_room_position_edit/${name}/${id}`,
    taken: 'Machine Room Position Already Exist',
    record: ({ name }, { entity }) => ({ name: name.trim(), entity }),
  },
})

/**
 * Has no table or field of its own here; `type` and `list` take their place. Both say 'highway'
 * where the label says 'hoistway'. They are identifiers and not texts for the user, so they must
 * not be changed along with the label.
 */
const hoistwayLandingType = sharedTableMaster({
  title: 'Hoistway Landing Type',
  ...liftClassScreens.hoistwayLandingType,
  type: 'Highwaylandingtype',
  list: 'get_highway_landing_type_mstr',
  label: 'Hoistway Landing Type',
  required: 'Highway Landing Type is Required field',
  edit: { input: { required: 'Highway Landing Type is required' } },
})

/**
 * These keys name the masters that have pages. `operationType` is therefore absent and reaches the
 * lift form only through `OperationTypeAdd` below.
 */
export const liftClassMasters = {
  liftMake,
  liftType,
  liftCategory,
  driveType,
  controller,
  callFunctionType,
  machineRoomPosition,
  hoistwayLandingType,
}

export const LiftMakeAdd = quickAddForm(liftMake)
export const LiftTypeAdd = quickAddForm(liftType)
export const LiftCategoryAdd = quickAddForm(liftCategory)
export const DriveTypeAdd = quickAddForm(driveType)
export const ControllerAdd = quickAddForm(controller)
export const CallFunctionTypeAdd = quickAddForm(callFunctionType)
export const OperationTypeAdd = quickAddForm(operationType)
export const HoistwayLandingTypeAdd = quickAddForm(hoistwayLandingType)
