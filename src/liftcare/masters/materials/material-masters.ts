/*
 * Describes the masters for spare groups, spare categories, materials and reasons as data with a
 * few small functions. The values of a form go to `check`, which gives the address that looks for
 * the same name, and to `record`, which gives the body to send. `liftMaster` fills in what a
 * definition leaves out, such as the client, the places and the list address. Three dialogs for
 * quick adding are made from add forms, whose `report` hands on the new id and the name of the
 * level.
 */
import { $tenant } from '@/frame/requests/http'
import { entityOf } from '@/frame/session/entity-of'
import { notListed } from '@/kit/lists/not-listed'
import { path } from '@/kit/requests/path'
import { isBlank } from '@/kit/values/ids'
import { column, form, pick, text, type Report, type StoredRecord } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { liftMaster } from '@/frame/masters/groups/lift-master'
import { materialScreens } from '../screens'

// The masters for spare parts and materials, and for the reasons to request them.

const materialFields = [
  text('matcode', 'Material Code', { hint: '* required', required: 'Name is required' }),
  text('policy', 'Policy'),
  text('drive', 'Drive'),
  text('category', 'Category'),
  text('description', 'Description'),
  text('matcatg', 'Material Category'),
  text('items_not_covered', 'Items Not Covered'),
  text('sparetype', 'Spare Type'),
  text('uom', 'UOM'),
  text('price', 'Price'),
]

/**
 * `client` replaces the default one, because `liftMaster` spreads the given members last. The
 * headings of the columns are the bare keys of the fields, such as 'matcode', not their labels.
 */
const material = liftMaster({
  title: 'Material',
  one: 'material',
  table: 'material_mstr',
  client: $tenant,
  ...materialScreens.material,
  columns: materialFields.map(({ key }) => ({
    ...column(key, key),
    align: key === 'price' ? 'end' : undefined,
  })),
  add: form({
    heading: 'Add Material',
    fields: materialFields,
    checksFirst: true,
    // The address has a place for an id, which a new record does not have yet, so 0 goes there.
    check: ({ matcode }) => path`validate_material_id/?matcode=${matcode}&id=0`,
    taken: 'Name is exists!',
    // `ids` and `entity_id` come after the values, so nothing entered can replace them.
    record: (values, { entity }) => ({ active: true, ...values, ids: null, entity_id: entity }),
  }),
  edit: form({
    heading: 'Edit Material',
    fields: materialFields,
    checksFirst: true,
    check: ({ matcode }, { id }) => path`validate_material_id/?matcode=${matcode}&id=${id}`,
    taken: 'Name is exists!',
    // The form has no fields for `ids` and the entity, so both are taken from the loaded record.
    record: (values, { loaded }) => ({
      active: true,
      ...values,
      ids: loaded.ids,
      entity_id: entityOf(loaded),
    }),
  }),
})

/**
 * Passes on the id of the new record, so that the material form can choose it. Without a record, the dialog
 * just closes.
 */
const levelReport =
  (level: string): Report =>
  (record) => [['closeDialogModal', { saved_Id: record?.id ?? '', mstr_name: level }]]

const spareGroupFields = [
  text('group_name', 'Category Name', { hint: '* required', required: 'Group Name is required' }),
  text('description', 'Description'),
  text('code', 'Code', { required: 'Code is required' }),
]

const spareGroup = liftMaster({
  title: 'Spare Category',
  one: 'spare group',
  table: 'spare_group_master',
  ...materialScreens.spareGroup,
  columns: [column('Group Name', 'group_name'), column('Description', 'description'), column('Code', 'code')],
  add: form({
    heading: 'Add Spare Category',
    fields: spareGroupFields,
    buttons: ['add', 'Cancel'],
    checksFirst: true,
    check: ({ group_name }) => path`validate_spare_group_master?group_name=${group_name}`,
    taken: 'Group Name is exists!',
    // A description of nothing but spaces is saved as null, and the name loses the spaces around
    // it; the code goes out unchanged.
    record: ({ group_name, description, code }, { entity }) => ({
      active: true,
      description: description.trim() || null,
      group_name: group_name.trim(),
      entity_id: entity,
      code,
    }),
    stepsBack: 'always',
    report: levelReport('Division'),
  }),
  edit: form({
    heading: 'Edit Spare Category',
    fields: spareGroupFields,
    buttons: ['update', 'Cancel'],
    checksFirst: true,
    check: ({ group_name }, { id }) => path`validate_spare_group_master?group_name=${group_name}&id=${id}`,
    taken: 'Group Name is exists!',
    // Differs from the record of a new group in that no entity is sent.
    record: ({ group_name, description, code }) => ({
      active: true,
      description: description.trim() || null,
      group_name: group_name.trim(),
      code,
    }),
  }),
})

const spareCategoryFields = [
  text('spare_parts_name', 'Spare Category Name', {
    hint: '* required',
    required: 'Spare Category Name is required',
    trimmed: true,
  }),
  text('code', 'Code', { required: 'Code is required' }),
  pick('spare_group_name', 'Group Name', {
    hint: '* required',
    required: 'Group Name is required',
    // Offers active groups only. Their `group_name` is shown, but what the field holds is the id.
    from: () => 'spare_group_master?active=true',
    shows: 'group_name',
  }),
  text('description', 'Description'),
]

interface SpareCategoryValues {
  spare_parts_name: string
  code: string
  /** The id of the group. */
  spare_group_name: unknown
  /**
   * Blank is an empty string and not null, because the record trims it without a test.
   */
  description: string
}

/** Removes spaces at both ends, and repeated spaces between words. */
const plainName = (name: string) => name.trim().replace(/\s+/g, ' ')

/**
 * Serves both forms: editing sends it as it is, adding puts the entity beside it. For example, '
 * Door  belts ' is saved as 'Door belts', and a blank description as null.
 */
const spareCategoryRecord = (values: SpareCategoryValues) => ({
  active: true,
  description: values.description.trim() || null,
  spare_group_name: values.spare_group_name,
  code: values.code,
  spare_parts_name: plainName(values.spare_parts_name),
})

/** Names only have to be unique within their group. Responses may leave out the group. */
const isInSameGroup = ({ spare_group_name: own }: StoredRecord, { spare_group_name }: SpareCategoryValues) =>
  isBlank(own) || isBlank(spare_group_name) || String(own) === String(spare_group_name)

const spareCategory = liftMaster({
  title: 'Spare Category',
  one: 'spare category',
  table: 'spare_parts_master',
  ...materialScreens.spareCategory,
  columns: [
    column('Spare Category Name', 'spare_parts_name'),
    column('Spare Group Name', 'spare_group'),
    column('Code', 'code'),
    column('Description', 'description'),
  ],
  inactiveColumns: [
    column('Spare Parts Name', 'spare_parts_name'),
    column('Spare Group Name', 'spare_group'),
    column('Code', 'code'),
    column('Description', 'description'),
  ],
  add: form({
    heading: 'Add Spare Category',
    fields: spareCategoryFields,
    buttons: ['add', 'Cancel'],
    // Asks for the name in the form in which it is saved; otherwise 'Door  belts' with two spaces
    // would miss a stored 'Door belts'. `isNamesake` tells whether a row that was found belongs to
    // the chosen group.
    check: ({ spare_parts_name, spare_group_name }) =>
      path`validate_spare_parts_master/?spare_parts_name=${plainName(spare_parts_name)}&spare_group_name=${spare_group_name}`,
    isNamesake: isInSameGroup,
    taken: 'Already exists!',
    // The entity goes out as `entity` here, while spare groups and materials use `entity_id`.
    record: (values, { entity }) => ({ ...spareCategoryRecord(values), entity }),
    stepsBack: 'always',
    report: levelReport('Section'),
  }),
  edit: form({
    heading: 'Edit Spare Category',
    fields: spareCategoryFields,
    buttons: ['update', 'Cancel'],
    check: ({ spare_parts_name, spare_group_name }, { id }) =>
      path`validate_spare_parts_master/?spare_parts_name=${plainName(spare_parts_name)}&spare_group_name=${spare_group_name}&id=${id}`,
    isNamesake: isInSameGroup,
    taken: 'Already exists!',
    record: spareCategoryRecord,
  }),
})

/**
 * The options are fixed, so nothing is loaded for them; the id is saved, 1 for 'Yes' and 0 for
 * 'No'.
 */
const reasonFields = [
  text('reason', 'Reason For requirement', { hint: '* required', required: 'Required field' }),
  pick('scope_bill', 'Scope Bill', {
    from: [
      { id: 1, name: 'Yes' },
      { id: 0, name: 'No' },
    ],
    hint: 'Choose "Yes" if the customer pays for such parts',
    persistentHint: true,
  }),
]

const reasonForRequirement = liftMaster({
  title: 'Reason for Requirement',
  one: 'reason for requirement',
  table: 'reason_for_requirement',
  ...materialScreens.reasonForRequirement,
  // Active and inactive reasons come from two addresses, so the default with its `active`
  // parameter does not fit.
  list: (active) => (active ? 'reason_for_requirement_data' : 'reason_for_requirement?active=false'),
  instead: (active) => (active ? undefined : notListed),
  columns: [column('Reason For requirement', 'reason')],
  add: form({
    heading: 'Add Reason for Requirement',
    fields: reasonFields,
    record: (values, { entity }) => ({ active: true, ...values, entity }),
  }),
  edit: form({ heading: 'Edit Reason for Requirement', fields: reasonFields }),
})

/** A short form for a missing material, with only its name and description. */
const newMaterial = {
  ...material,
  add: form({
    heading: ' Add Material ',
    buttons: ['Save', 'Cancel'],
    fields: [text('matcode', 'Name', { required: 'Name is required' }), text('description', 'Description')],
    checksFirst: true,
    check: ({ matcode }) => path`validate_material_id/?matcode=${matcode}&id=0`,
    taken: 'Name is exists!',
    // Unlike the full form, this one sends no `ids`.
    record: (values, { entity }) => ({ active: true, ...values, entity_id: entity }),
    report: levelReport('Material'),
  }),
}

/**
 * `newMaterial` is not among them: it has the same table as `material`, and a search by table must
 * lead to one master.
 */
export const materialMasters = { material, spareGroup, spareCategory, reasonForRequirement }

/**
 * When a group with the id 7 is saved, its report gives [['closeDialogModal', { saved_Id: 7,
 * mstr_name: 'Division' }]]; the other two say 'Section' and 'Material'.
 */
export const SpareGroupAdd = quickAddForm(spareGroup)
export const SpareCategoryAdd = quickAddForm(spareCategory)
export const MaterialAdd = quickAddForm(newMaterial)
