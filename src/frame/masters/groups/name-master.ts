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
  /** The only field of a record, and its label. */
  field: Key
  label: string
  /** What forms call a record, if it differs from the title of the list: "Add Door Drive Make". */
  recordTitle?: string
  required: string
  /** The address that returns records with the same name. Its parameter has the name of the field. */
  check?: string
  /**
   * The address that returns other records with the same name, for edit forms. If it is set, new names are
   * only checked within their entity.
   */
  checkOthers?: string
  /** The field for the entity of new records, "entity" by default. */
  entityField?: 'entity_id'
  /** Fields that new records contain as null. */
  unused?: string[]
  /** Keeps the spaces around the names of new records. */
  keepsBlanks?: true
  add?: NameForm<Key>
  edit?: NameForm<Key>
}

/** What differs from the standard form of a name master. */
export type NameForm<Key extends string> = Partial<FormOf<Field<Key, string>>> & { input?: TextOptions }
type TextOptions = Parameters<typeof text>[2]

/** Returns the names of fields that older tables have, although no one fills them in. */
export const unusedFields = (number: string) => ['createddt', 'deletedt', 'editdt', number, 'isdel']

/** Defines a master whose records only consist of a name. New names are checked exactly as typed. */
export const nameMaster = <Key extends string>(master: NameMaster<Key>) =>
  withForms(master, { checksFirst: true, check: newNameCheck(master), taken: 'Name is exists!' })

/**
 * Defines a name master whose add form also opens beside pick lists. New names are checked in lower case and
 * without surrounding spaces.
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

/** Returns the name check of a form, or undefined if there is no address for it. */
const newNameCheck = (
  { check, checkOthers, field }: Pick<NameMaster<string>, 'check' | 'checkOthers' | 'field'>,
  asCompared: (name: unknown) => string = String,
): FormDefinition['check'] =>
  check === undefined
    ? undefined
    : (values, { entity }) =>
        `${check}${path`?${field}=${asCompared(values[field])}`}${checkOthers ? path`&entity=${entity}` : ''}`

/** Returns a rule against blank names, for names that become part of an address. */
export const notBlank = (message: string) => (name: string | null) => Boolean(name?.trim()) || message

export const alreadyExists = (field: string) => (values: Record<string, unknown>) =>
  `'${values[field]}' already exists!`
