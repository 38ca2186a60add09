import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { FormDefinition, MasterDefinition, StoredRecord } from './definition'

type Answer = Record<string, unknown>

interface Creation {
  body: object
  /** Address that answers the records which bear the name. */
  namesakes?: string | null
}

/**
 * How a form writes its record. The look-up of names also finds a new record whose answer was lost: another try goes on
 * with that, in place of a second record or a word that the name is taken.
 */
export function recordWriter({ client, table }: MasterDefinition, { address = table }: FormDefinition) {
  const creation = () =>
    createOnce<Creation, Answer>(
      async ({ namesakes }) => (namesakes ? listOf<StoredRecord>(await client.get(namesakes))[0] : undefined),
      async ({ body }) => (await client.post(address, body)).data ?? {},
    )
  let create = creation()
  let tried: Creation['namesakes']

  const change = async (id: unknown, body: object): Promise<Answer> =>
    (await client.put(path`${table}/${id}`, body)).data ?? {}

  async function add(body: object, namesakes?: string | null): Promise<Answer> {
    tried = namesakes
    const { record, isNew } = await create({ body, namesakes })
    // The form may stay, and add another record next.
    create = creation()
    tried = undefined
    return isNew ? record : change(record.id, body)
  }

  return {
    add,
    change,
    /** Whether a record of this name would be the one that was sent before. */
    isTried: (namesakes: string) => namesakes === tried,
  }
}
