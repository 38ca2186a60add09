import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { changeShared, sharedEntries, stillListed } from '@/kit/requests/shared-record'
import type { Template } from './template'

export const GONE = 'This template has been rejected or deleted in the meantime.'

/** A template being edited, which colleagues may change, reject or delete in the meantime. */
interface Shared<Form, Row> {
  stored: Row
  formOf(template?: Row): Form
  /** Reloads the list that the template was opened from, to check whether it is still there. */
  readList?(): Promise<Row[]>
}

/**
 * Returns a function that saves the fields the user has changed. Other fields keep their latest saved value.
 */
export function templateChange<Form extends object, Row extends Template>({
  stored,
  formOf,
  readList,
}: Shared<Form, Row>) {
  const merge = sharedEntries(formOf(stored), {}, 'this template')

  return (form: Form, write: (fields: Form, now: Row) => Promise<unknown>) =>
    changeShared<Row, unknown>({
      held: stored,
      look: readList && (() => stillListed(readList, stored, GONE)),
      write: (now) => write(restoreBlanks(merge(form, formOf(now)), formOf(now), now), now),
    })
}
