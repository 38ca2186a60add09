/*
 * Defines the masters for divisions, sections, categories, types and classifications.
 * `levelMaster` gives each of them its forms, its check for taken names and its report to a host,
 * so only the differences are set here. Each master is used twice: in `levelMasters`, and as a
 * form that opens next to a pick list.
 */
import { column, pick, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { session } from '@/frame/session/session'
import { ACTIONS } from '@/kit/lists/table-columns'
import { toId } from '@/kit/values/ids'
import { neededNumber } from '../items/field-rules'
import {
  codeField,
  descriptionField,
  givesCode,
  hasLetters,
  levelMaster,
  nameField,
  REQUIRED,
} from './inventory-master'
import { levelScreens } from './screens'

// The five levels by which items are classified.

const name = nameField('Name', givesCode)
/**
 * The action column must stay first, because the categories insert their section column right
 * after it.
 */
const columns = [
  column('Action', ACTIONS),
  column('Name', 'name'),
  column('Code', 'code'),
  column('Description', 'description'),
]

const division = levelMaster({
  title: 'Item divisions',
  record: 'Division',
  table: 'division_item',
  activityFallback: true,
  tag: 'Division',
  ...levelScreens.division,
  columns,
  fields: [name, codeField, descriptionField],
  // Divisions send the user as an id made by `toId`, while the other levels send it as the session
  // gives it.
  user: ({ user }) => toId(user),
})

const section = levelMaster({
  title: 'Sections',
  record: 'Section',
  table: 'selection',
  activityFallback: true,
  tag: 'Section',
  ...levelScreens.section,
  columns,
  fields: [
    pick('division_item_id', 'Select Division', {
      required: REQUIRED,
      from: () => 'division_item?active=true',
    }),
    name,
    codeField,
    descriptionField,
  ],
  // Applies to the add form only. A host may pass the id as a string, so "2" becomes 2.
  preset: ({ Props_division_id }) => ({ division_item_id: toId(Props_division_id) }),
})

const itemCategory = levelMaster({
  title: 'Item categories',
  record: 'Item Category',
  table: 'item_category',
  tag: 'ItemCategory',
  ...levelScreens.itemCategory,
  columns: [columns[0]!, column('Section Name', 'spare_parts_master_name'), ...columns.slice(1)],
  fields: [
    pick('spare_parts_master_id', 'Select Section', {
      required: REQUIRED,
      // Sections are saved under `selection` but read from here, where their name is in
      // `spare_parts_name`.
      from: () => 'spare_parts_master?active=true',
      shows: 'spare_parts_name',
    }),
    name,
    codeField,
    descriptionField,
  ],
  // The group cannot be chosen here, so a saved one is kept.
  sends: (_, { loaded }) => ({ spare_group_master_id: loaded.spare_group_master_id ?? null }),
  preset: ({ Props_section_id }) => ({ spare_parts_master_id: toId(Props_section_id) }),
})

/** Whether the tenant's item types start with a number. */
const hasNumberedTypes = () => session.text('IS_QZV_FLAG_GLOBAL') === 'QZV'

/**
 * Calls `text` directly, because `nameField` spreads its options and would thereby read the getter
 * below once, when the module loads.
 */
const typeName = text('name', 'Type', {
  placeholder: 'Type',
  hint: '* required',
  ...givesCode,
  // The flag is read on access, not when this object is created.
  get required() {
    return hasNumberedTypes() ? 'Field is Required*' : REQUIRED
  },
  // With numbered types, "Heavy" is rejected and "12 kg" is accepted. Otherwise any name that is
  // not blank will do.
  rule: (name) => (hasNumberedTypes() ? neededNumber(name) : hasLetters(name)),
})

const itemType = levelMaster({
  title: 'Item types',
  record: 'Item Type',
  table: 'item_type',
  activityFallback: true,
  tag: 'ItemType',
  ...levelScreens.itemType,
  columns,
  fields: [typeName, codeField, descriptionField],
})

const itemClassification = levelMaster({
  title: 'Item classifications',
  record: 'Item Classification',
  table: 'item_classification',
  tag: 'ItemClassification',
  ...levelScreens.itemClassification,
  columns,
  fields: [nameField('Classification Type', givesCode), codeField, descriptionField],
})

export const levelMasters = { division, section, itemCategory, itemType, itemClassification }

/**
 * The host of such a form receives the id of the saved record and the tag of its master.
 */
export const DivisionAddEdit = quickAddForm(division)
export const SectionsAddEdit = quickAddForm(section)
export const ItemCategoryAddEdit = quickAddForm(itemCategory)
export const ItemTypeAddEdit = quickAddForm(itemType)
export const ItemClassificationAddEdit = quickAddForm(itemClassification)
