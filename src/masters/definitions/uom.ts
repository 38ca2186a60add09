/*
 * Describes the master for units of measure, which have nothing but a name. Both forms ask the
 * server whether the name is taken within the entity, and a quick-add form is derived from the
 * definition.
 */
import { path } from '@/kit/requests/path'
import { column, form, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

export const uom = organisationMaster({
  title: 'Units of measure',
  one: 'unit',
  table: 'uom',
  ...organisationScreens.uom,
  columns: [column('Name', 'name')],
  add: form({
    heading: 'Add Uom',
    fields: [text('name', 'Uom', { placeholder: 'Uom', required: 'Uom is required' })],
    // The name is asked for in lower case: "KG" in entity 3 gives validate_uom?uom=kg&entity_id=3.
    check: ({ name }, { entity }) => path`validate_uom?uom=${name.toLowerCase()}&entity_id=${entity}`,
    taken: 'Uom Already Exist',
    stepsBack: 'always',
    report: idOr('UomSaved', 'closeDialog'),
  }),
  edit: form({
    heading: 'Edit uom',
    fields: [text('name', 'UOM', { placeholder: 'uom Name', required: 'Uom is required' })],
    // Sends the id of the edited unit as well, to an address of its own, so that the server can
    // tell the unit from others of that name.
    check: ({ name }, { id, entity }) =>
      path`validate_uom_edit?uom=${name.toLowerCase()}&id=${id}&entity_id=${entity}`,
    taken: 'Uom Already Exist',
  }),
  upload: {
    columns: [{ heading: 'Name', field: 'name', required: true }],
    address: 'uom_upload',
    taken: ' Uom already exist  ',
    done: ' Uom uploaded successfully  ',
  },
})

export const UomAdd = quickAddForm(uom)
