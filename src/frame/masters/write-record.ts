import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { FormDefinition, FormsOfMaster, StoredRecord } from './definition'

type Answer = Record<string, unknown>

interface Creation {
  sent: Record<string, unknown>
  /** Address that answers the records which bear the name. */
  namesakes?: string | null
}

/**
 * How a form writes its record. The look-up of names also finds a new record whose answer was lost: another try goes on
 * with that, in place of a second record or a word that the name is taken.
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
      // Who has a name to look up has just done so: it was free.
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
    // The form may stay, and add another record next.
    create = undefined
    return answer ?? (found ? { data: { ...sent, ...found } } : {})
  }

  return {
    add,
    change,
    /** Whether a record of this name would be the one that was sent before. */
    isTried(namesakes: string, values: Record<string, unknown> = {}) {
      const tried = create?.tried()
      return tried?.namesakes === namesakes && isNamesake(tried.sent as StoredRecord, values)
    },
  }
}
