import { $api } from '@/frame/requests/http'
import {
  form,
  text,
  type Field,
  type MasterDefinition,
  type MemberOf,
  type StoredRecord,
} from '@/frame/masters/definition'
import type { Given } from '@/frame/masters/given'
import type { MasterScreens } from '@/frame/masters/master-screens'
import { GetCodeForName } from '@/kit/values/made-names'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { ifFound } from '@/kit/requests/rejections'
import { sameValues } from '@/kit/values/ids'
import { readNumber } from '@/kit/values/numbers'
import { comparable } from '@/kit/values/same-text'

/** Defines an inventory master with the settings that all of them share. They belong to the whole tenant. */
export const inventoryMaster = (master: MemberOf<'client' | 'list' | 'changed'>): MasterDefinition => ({
  client: $api,
  list: (active) => path`${master.table}?active=${active}`,
  changed: { inactivate: 'Inactivated successfully!', activate: 'Activated successfully!', in: 'popup' },
  ...master,
})

/** Returns the address that counts the other records with this name, ignoring case and surrounding spaces. */
export const namesakes = (table: string, name: string, id: string) =>
  path`validate_tenant_Master?name=${comparable(name)}&table_name=${table}&column_name=name&add_edit=${id ? 'Edit' : 'Add'}&mstr_id=${id || 0}`

/** Whether another record has the name. `question` is an address from `namesakes`. */
export async function isTaken(question: string) {
  const answer = await ifFound($api.get(question))
  if (!answer || answer.data.data === null) return false
  const count = readNumber(answer.data.data) ?? NaN
  if (Number.isNaN(count)) throw new Error('The response contains no number')
  return count > 0
}

/** Loads the active records of a table that have exactly this name. */
export const recordsNamed = async (table: string, sent: { name?: unknown }) =>
  listOf<StoredRecord & { name?: unknown }>(await $api.get(path`${table}?active=true`)).filter((record) =>
    sameValues(record, sent, 'name'),
  )

/** Returns what a form in a dialog passes to its host when it closes. */
export const dialogResult = (savedId: unknown, tag: string) => ({ saved_Id: savedId ?? '', mstr_name: tag })

export const REQUIRED = 'Field is required'

/** Rejects a name that is empty or consists of spaces only. */
export const hasLetters = (name: string | null) => Boolean(name?.trim()) || REQUIRED

export const nameField = (label: string, options: Parameters<typeof text>[2] = {}) =>
  text('name', label, {
    placeholder: label,
    hint: '* required',
    required: REQUIRED,
    rule: hasLetters,
    ...options,
  })

/** Fills in a code while the user types the name, unless the record has a code of its own. */
export const givesCode = {
  fills: (name: string, before: Record<string, unknown>) =>
    !before.code || before.code === GetCodeForName(String(before.name ?? ''))
      ? { code: GetCodeForName(name) }
      : {},
}

export const codeField = text('code', 'Code', { placeholder: 'Code', hint: '* required', required: REQUIRED })

export const descriptionField = text('description', 'Description', { placeholder: 'Description', wide: true })

interface Level {
  title: string
  /** What forms and messages call a record, such as "Item Category". */
  record: string
  table: string
  activityFallback?: boolean
  /** Passed to the host of the form, to show which kind of record was added. */
  tag: string
  columns: MasterDefinition['columns']
  fields: Field[]
  /** Returns values that are sent in addition to the fields, or instead of them. */
  sends?(values: Record<string, unknown>, given: Given): Record<string, unknown>
  /** Returns the signed-in user as the server expects it, as a string or a number. */
  user?: (given: Given) => unknown
  preset?(host: Record<string, unknown>): Record<string, unknown>
}

/**
 * Defines a master with a name, a code and a description. Its form can also be opened next to a pick list.
 */
export function levelMaster({
  record,
  tag,
  fields,
  sends,
  user = (given) => given.user,
  preset,
  ...master
}: Level & MasterScreens): MasterDefinition {
  const { table } = master
  const entered = {
    fields,
    locksOnMessage: true,
    check: ({ name }: Record<string, unknown>, { id }: Given) => namesakes(table, String(name ?? ''), id),
    taken: `${record} Already Exist`,
    dropsTaken: true,
    stepsBack: 'always' as const,
  }
  return inventoryMaster({
    one: record.toLowerCase(),
    naming: 'name',
    ...master,
    add: form({
      ...entered,
      heading: `Add ${record}`,
      buttons: ['Submit', 'Cancel', 'Back'],
      find: (sent) => recordsNamed(table, sent),
      preset,
      record: (values, given) => ({ ...values, ...sends?.(values, given), created_by: user(given) }),
      report: (saved) => [['closeDialogModal', dialogResult(saved?.id, tag)]],
    }),
    edit: form({
      ...entered,
      heading: `Edit ${record}`,
      buttons: ['Update', 'Cancel', 'Back'],
      record: (values, given) => ({ ...values, ...sends?.(values, given), updated_by: user(given) }),
    }),
  })
}
