import { blanksAsRead } from '@/kit/forms/blanks-as-read'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { sameId } from '@/kit/values/ids'
import type { Template } from './template'

/** A template under edit, which colleagues may change, reject or delete as well. */
interface Shared<Form, Row> {
  stored: Row
  formOf(template?: Row): Form
  /** All templates of its kind as they stand now. */
  readAll(): Promise<Row[]>
}

/** Writes what its user has changed in a template; all else stays as it stands now. */
export function templateChange<Form extends object, Row extends Template>({
  stored,
  formOf,
  readAll,
}: Shared<Form, Row>) {
  const merge = sharedEntries(formOf(stored), {}, 'this template')

  return (form: Form, write: (fields: Form, now: Row) => Promise<unknown>) =>
    changeShared({
      read: async () => (await readAll()).find(({ id }) => sameId(id, stored.id)),
      obstacle: (now) => !now && 'This template has been rejected or deleted meanwhile.',
      write: (now) => write(blanksAsRead(merge(form, formOf(now!)), formOf(now!), now!), now!),
    })
}
