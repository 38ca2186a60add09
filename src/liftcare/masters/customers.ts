/*
 * Builds six masters and turns five of them into quick-add forms as well; `buildingType` is a
 * plain `nameMaster` without such a form. A master and its quick-add form come from the same
 * definition, so a change to a rule, a check or a record affects both. Grades and designations
 * each share one settings object between adding and editing, which is spread first, so that the
 * keys after it can extend or replace it.
 */
import { alphaNuemericSpace } from '@/kit/fields/key-filters'
import { path } from '@/kit/requests/path'
import { comparable } from '@/kit/values/same-text'
import { column } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { quickAddNameMaster, nameMaster, notBlank, type NameForm } from '@/frame/masters/groups/name-master'
import { customerScreens } from './screens'

// The masters that classify customers, their buildings and their contacts.

const customerType = quickAddNameMaster({
  title: 'Customer Type',
  table: 'client_type_mstr',
  ...customerScreens.customerType,
  field: 'clitype',
  label: 'Customer Type',
  required: 'Customer Type is required',
  check: 'validate_client/',
  add: { buttons: ['Add', 'Cancel'] },
})

const customerSubtype = quickAddNameMaster({
  title: 'Customer SubType',
  table: 'client_subtype_mstr',
  ...customerScreens.customerSubtype,
  columns: [column('Customer Sub Type', 'clistype')],
  inactiveColumns: [column('clistype', 'clistype')],
  recordTitle: 'Customer Subtype',
  field: 'clistype',
  label: 'Customer Subtype',
  required: 'Customer Sub Type is required',
  check: 'validate_client_subtype/',
})

const customerGroup = quickAddNameMaster({
  title: 'Customer Group',
  table: 'customer_group_mstr',
  ...customerScreens.customerGroup,
  field: 'custgrp',
  label: 'Customer Group',
  required: 'Customer Group is required',
  check: 'validate_customer/',
  entityField: 'entity_id',
  add: { buttons: ['Add', 'Cancel'] },
})

/**
 * Shared by the add and the edit form of a grade. Because of `refusesOwnName`, saving grade 'A'
 * without a change is refused as already existing, and no record is sent.
 */
const gradeForm: NameForm<'name'> = {
  heading: 'Add Customer Grade',
  input: { keys: alphaNuemericSpace, rule: notBlank('Customer Grade is required') },
  checksFirst: false,
  // The name is a segment of the path, so it is encoded, and a blank one would leave the segment
  // empty; the `notBlank` rule stops that before the request. `comparable` makes the check
  // independent of how the name is typed: 'a' is refused if 'A' exists.
  check: ({ name }) => path`customer_grade_validate/${comparable(name)}`,
  refusesOwnName: true,
  // Quotes the name as typed, not the form that was compared: typing 'a' beside an existing 'A'
  // reports 'a'.
  taken: ({ name }) => `Customer Grade '${name}' already exists`,
  takenIn: 'popup',
}

const customerGrade = quickAddNameMaster({
  title: 'Customer Grade',
  table: 'customer_grade',
  activityFallback: true,
  ...customerScreens.customerGrade,
  field: 'name',
  label: 'Customer Grade',
  required: 'Customer Grade is required',
  add: {
    ...gradeForm,
    // A new grade names the user as both its creator and its last editor; an edit sends only
    // `updated_by`. The name is trimmed here, so ' A ' is saved as 'A'.
    record: ({ name }, { entity, user }) => ({
      name: name.trim(),
      entity_id: entity,
      created_by: user,
      updated_by: user,
    }),
  },
  edit: {
    ...gradeForm,
    record: ({ name }, { entity, user }) => ({ name: name.trim(), entity_id: entity, updated_by: user }),
  },
})

/** The server itself rejects a designation that already exists, with a message. */
const designationForm: NameForm<'name'> = {
  input: { keys: alphaNuemericSpace, trimmed: true },
  checksFirst: false,
  rejectedInPopup: true,
}

const customerDesignation = quickAddNameMaster({
  title: 'Customer Designation',
  table: 'customer_designation',
  activityFallback: true,
  listedOnly: true,
  ...customerScreens.customerDesignation,
  field: 'name',
  label: 'Customer Designation',
  required: 'Required Field',
  add: {
    ...designationForm,
    buttons: ['Add', 'Cancel'],
    // The name needs no trimming here because `designationForm` sets `trimmed` for the input. A
    // new record has no id yet, hence the null.
    record: ({ name }, { entity, user }) => ({ id: null, name, entity, created_by: user }),
  },
  edit: {
    ...designationForm,
    buttons: ['Update', 'Cancel'],
    // Keeps the entity of the loaded record and falls back to the current one only if that is null
    // or undefined.
    record: ({ name }, { loaded, entity, user }) => ({
      id: loaded.id,
      name,
      entity: loaded.entity ?? entity,
      updated_by: user,
    }),
  },
})

const buildingType = nameMaster({
  title: 'Building Type',
  table: 'building_type_mstr',
  ...customerScreens.buildingType,
  field: 'btype',
  label: 'Building Type',
  required: 'btype is required',
  check: 'validate_building/',
  checkOthers: 'validate_building_type_id/',
  entityField: 'entity_id',
  unused: ['ids'],
  add: { buttons: ['Add', 'Cancel'], failure: 'Server Error' },
  edit: {
    buttons: ['Update', 'Cancel'],
    // `ids` and `entity_id` come from the loaded record, so that renaming a building type leaves
    // them as they were.
    record: ({ btype }, { loaded }) => ({
      active: true,
      btype: btype.trim(),
      ids: loaded.ids,
      entity_id: loaded.entity_id,
    }),
  },
})

export const customerMasters = {
  customerType,
  customerSubtype,
  customerGroup,
  customerGrade,
  customerDesignation,
  buildingType,
}

/**
 * The exported names do not all follow those of the masters: `ClientSubtypeAdd`, for example, is
 * the form of `customerSubtype`.
 */
export const CustomerType = quickAddForm(customerType)
export const ClientSubtypeAdd = quickAddForm(customerSubtype)
export const CustomerGroupAdd = quickAddForm(customerGroup)
export const CustomerGradeAdd = quickAddForm(customerGrade)
export const CustomerDesignationForm = quickAddForm(customerDesignation)
