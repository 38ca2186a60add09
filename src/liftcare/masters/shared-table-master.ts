import { path } from '@/kit/requests/path'
import { column, type MasterDefinition } from '@/frame/masters/definition'
import { alreadyExists, quickAddNameMaster, type NameForm } from '@/frame/masters/groups/name-master'

interface SharedTableMaster {
  title: string
  code: string
  places: MasterDefinition['places']
  /** The type that identifies the rows of this master in the table. */
  type: string
  /** The address that loads the rows of a type. */
  list: string
  label: string
  required: string
  add?: NameForm<'name'>
  edit?: NameForm<'name'>
}

/** Returns a master of names that shares its table with others. Names must be unique in the whole table. */
export const sharedTableMaster = ({ type, list, add, edit, ...master }: SharedTableMaster) =>
  quickAddNameMaster({
    ...master,
    table: 'global_mstr',
    list: () => path`${list}?transaction_type=${type}`,
    columns: [column('Name', 'name')],
    field: 'name',
    check: 'validate_global_mstr',
    checkOthers: 'validate_global_mstr_id/',
    add: {
      record: ({ name }, { entity, user }) => ({
        active: true,
        transaction_type: type,
        name: name.trim(),
        entity_id: entity,
        created_by: user,
      }),
      ...add,
    },
    edit: {
      taken: alreadyExists('name'),
      record: ({ name }, { entity }) => ({ active: true, name: name.trim(), entity_id: entity }),
      ...edit,
    },
  })
