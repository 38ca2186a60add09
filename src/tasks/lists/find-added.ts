import { $tenant } from '@/frame/http'
import { listOf } from '@/kit/requests/list-of'

/** The texts by which a checklist, a task or a subtask is told from its neighbours. */
const TEXTS = ['name', 'description', 'templatename']

/** Finds what was added although its answer was lost: the last in its list with the same texts. */
export async function findAdded<Stored extends object>(
  list: string,
  sent: object,
): Promise<Stored | undefined> {
  const textOf = (record: object, field: string) => Reflect.get(record, field) ?? ''
  return listOf<Stored>(await $tenant.get(list)).findLast((record) =>
    TEXTS.every((field) => textOf(record, field) === textOf(sent, field)),
  )
}
