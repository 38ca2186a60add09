import { alphaNuemericSpace } from '@/kit/fields/key-filters'
import { path } from '@/kit/requests/path'
import { comparable } from '@/kit/values/same-text'
import {
  column,
  recordOr,
  text,
  type Field,
  type FormDefinition,
  type FormOf,
  type MasterDefinition,
} from '../definition'
import { liftMaster } from './lift-master'

interface NameMaster<Key extends string> extends Omit<Partial<MasterDefinition>, 'add' | 'edit'> {
  title: string
  table: string
  code: string
  /** The one field of a record, and its label. */
  field: Key
  label: string
  /** What the forms call a record, where the list is called otherwise: "Add Door Drive Make". */
  recordTitle?: string
  required: string
  /** Address that answers the records of a name; the name goes along under the field's own name. */
  check?: string
  /**
   * Address that answers the other records of a name, for a record under edit. Where there is one, new names are looked
   * up in their entity.
   */
  checkOthers?: string
  /** The name under which new records carry their entity, "entity" by default. */
  entityField?: 'entity_id'
  /** Fields that new records carry without a value. */
  unused?: string[]
  /** New records keep the blanks that were typed around the name. */
  keepsBlanks?: true
  add?: NameForm<Key>
  edit?: NameForm<Key>
}

/** What a member's form says or does in its own way. */
export type NameForm<Key extends string> = Partial<FormOf<Field<Key, string>>> & { input?: TextOptions }
type TextOptions = Parameters<typeof text>[2]

/** The dates, the second number and the mark that older tables hold and nobody fills. */
export const unusedFields = (number: string) => ['createddt', 'deletedt', 'editdt', number, 'isdel']

/** A master whose records are a name and nothing else. A new name is looked up as it was typed. */
export const nameMaster = <Key extends string>(master: NameMaster<Key>) =>
  withForms(master, { checksFirst: true, check: newNameCheck(master), taken: 'Name is exists!' })

/**
 * A master of names whose add form other forms show beside their pick lists. A new name is looked up without
 * regard to capitals and outer blanks.
 */
export const quickAddNameMaster = <Key extends string>(master: NameMaster<Key>) =>
  withForms(master, {
    check: newNameCheck(master, comparable),
    taken: alreadyExists(master.field),
    report: recordOr('addItem', 'formClose'),
  })

function withForms<Key extends string>(
  master: NameMaster<Key>,
  adding: Partial<FormDefinition>,
): MasterDefinition {
  const { field, label, recordTitle = master.title, required, unused = [], ...rest } = master
  const { entityField = 'entity', keepsBlanks, check, checkOthers, add, edit, ...list } = rest
  const input = { hint: '* required', required }
  const trimmed = (values: Record<string, unknown>) => String(values[field]).trim()

  return liftMaster({
    one: recordTitle.toLowerCase(),
    columns: [column(label, field)],
    ...list,
    add: {
      heading: `Add ${recordTitle}`,
      fields: [text(field, label, { ...input, keys: alphaNuemericSpace, ...add?.input })],
      buttons: ['add', 'Cancel'],
      record: (values, { entity }) => ({
        active: true,
        [field]: keepsBlanks ? values[field] : trimmed(values),
        ...Object.fromEntries(unused.map((key) => [key, null])),
        [entityField]: entity,
      }),
      ...adding,
      ...(add as Partial<FormDefinition>),
    },
    edit: {
      heading: `Edit ${recordTitle}`,
      fields: [text(field, label, { ...input, ...edit?.input })],
      buttons: ['update', 'Cancel'],
      checksFirst: true,
      check: checkOthers
        ? (values, { id }) => `${checkOthers}${path`?${field}=${values[field]}&id=${id}`}`
        : newNameCheck({ check, field }),
      taken: 'Name is exists!',
      record: (values, { loaded }) => ({
        active: true,
        [field]: trimmed(values),
        entity_id: loaded.entity_id,
      }),
      ...(edit as Partial<FormDefinition>),
    },
  })
}

/** Names that cannot be looked up are not. */
const newNameCheck = (
  { check, checkOthers, field }: Pick<NameMaster<string>, 'check' | 'checkOthers' | 'field'>,
  asCompared: (name: unknown) => string = String,
): FormDefinition['check'] =>
  check === undefined
    ? undefined
    : (values, { entity }) =>
        `${check}${path`?${field}=${asCompared(values[field])}`}${checkOthers ? path`&entity=${entity}` : ''}`

/** For names that are looked up as a piece of the address: it cannot be empty. */
export const notBlank = (message: string) => (name: string | null) => Boolean(name?.trim()) || message

export const alreadyExists = (field: string) => (values: Record<string, unknown>) =>
  `'${values[field]}' already exists!`
