import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { FormDefinition, FormsOfMaster, StoredRecord } from './definition'

type Answer = Record<string, unknown>

interface Creation {
  sent: Record<string, unknown>
  /** The address that returns records with the same name. */
  namesakes?: string | null
}

/**
 * Saves the record of a form. If the response to a new record was lost, the name check or `find` finds that
 * record. A retry then continues with it instead of creating another one.
 */
export function recordWriter(
  { client, table, wrapper = table }: Pick<FormsOfMaster, 'client' | 'table' | 'wrapper'>,
  {
    address = table,
    find,
    known,
    isNamesake = () => true,
  }: Pick<FormDefinition, 'address' | 'find' | 'known' | 'isNamesake'> = {},
) {
  let answer: Answer | undefined
  const creation = (isFree: boolean) =>
    createOnce({
      find: async ({ sent, namesakes }: Creation) => {
        if (find) return find(sent)
        if (!namesakes) return []
        return listOf<StoredRecord>(await client.get(namesakes)).filter((one) => isNamesake(one, sent))
      },
      // The form has just checked the name, so no older record has it.
      known: known ?? (find && !isFree ? undefined : () => []),
      create: async ({ sent }) => void (answer = (await client.post(address, { [wrapper]: sent })).data),
      change: async ({ id }, { sent }) => (answer = await change(id, sent)),
    })
  let create: ReturnType<typeof creation> | undefined

  const change = async (id: unknown, sent: object): Promise<Answer> =>
    (await client.put(path`${table}/${id}`, { [wrapper]: sent })).data ?? {}

  async function add(sent: Creation['sent'], namesakes?: string | null): Promise<Answer> {
    answer = undefined
    create ??= creation(Boolean(namesakes))
    const found = await create({ sent, namesakes })
    // The form may stay open and add another record next.
    create = undefined
    return answer ?? (found ? { data: { ...sent, ...found } } : {})
  }

  return {
    add,
    change,
    /** Whether an earlier attempt may have saved a record with this name. */
    isTried(namesakes: string, values: Record<string, unknown> = {}) {
      const tried = create?.tried()
      return tried?.namesakes === namesakes && isNamesake(tried.sent as StoredRecord, values)
    },
  }
}
