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
  { address = table, find }: Pick<FormDefinition, 'address' | 'find'> = {},
) {
  const creation = () =>
    createOnce<Creation, Answer>(
      async ({ sent, namesakes }) =>
        namesakes ? listOf<StoredRecord>(await client.get(namesakes))[0] : find?.(sent),
      async ({ sent }) => (await client.post(address, { [wrapper]: sent })).data ?? {},
    )
  let create = creation()
  let tried: Creation['namesakes']

  const change = async (id: unknown, sent: object): Promise<Answer> =>
    (await client.put(path`${table}/${id}`, { [wrapper]: sent })).data ?? {}

  async function add(sent: Creation['sent'], namesakes?: string | null): Promise<Answer> {
    tried = namesakes
    const { record, isNew } = await create({ sent, namesakes })
    const answer = isNew ? record : await change(record.id, sent)
    // The form may stay, and add another record next.
    create = creation()
    tried = undefined
    return answer
  }

  return {
    add,
    change,
    /** Whether a record of this name would be the one that was sent before. */
    isTried: (namesakes: string) => namesakes === tried,
  }
}
