import { blanksAsRead } from '@/kit/forms/blanks-as-read'
import { changeShared, sharedEntries, stillListed } from '@/kit/requests/shared-record'
import type { Template } from './template'

export const GONE = 'This template has been rejected or deleted in the meantime.'

/** A template under edit, which colleagues may change, reject or delete as well. */
interface Shared<Form, Row> {
  stored: Row
  formOf(template?: Row): Form
  /** Reads the list once more from which it was opened; left out where the service has promised none. */
  readList?(): Promise<Row[]>
}

/** Writes what its user has changed in a template; all else stays as it stands now. */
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
      write: (now) => write(blanksAsRead(merge(form, formOf(now)), formOf(now), now), now),
    })
}
