import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { recordOrRow } from '@/kit/requests/record-or-row'
import { sameId } from '@/kit/values/ids'
import type { FormsOfMaster, StoredRecord } from './definition'
import type { FormValues } from './form-values'
import { given } from './given'

/**
 * Loads the record for a form. If the server does not return it on its own, its row in the list is used,
 * which may contain fewer fields. `look` reloads it in the same way, so that both contain the same fields.
 */
export function recordReader({ client, table, list, listedOnly }: FormsOfMaster, id: string) {
  const readItself = async (): Promise<FormValues | undefined> =>
    listedOnly ? undefined : (await client.get(path`${table}/${id}`)).data.data

  async function findRow(): Promise<FormValues | undefined> {
    for (const active of list ? [true, false] : []) {
      const rows = listOf<StoredRecord>(await client.get(list!(active, given())))
      const row = rows.find((one) => sameId(one.id, id))
      if (row) return { active, ...row }
    }
  }

  let look: typeof readItself
  const findInstead = async () => {
    look = findRow
    return [(await findRow()) ?? {}]
  }

  return {
    open() {
      look = readItself
      return recordOrRow<FormValues>(id, readItself, findInstead)
    },
    look: () => look(),
  }
}
