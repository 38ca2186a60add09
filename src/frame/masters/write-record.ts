import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { isNotFound } from '@/kit/requests/rejections'
import { PartlySavedError } from '@/kit/requests/save-failure'
import type { FormDefinition, FormsOfMaster, StoredRecord, Upload } from './definition'
import { isEmpty } from './form-values'

type Answer = Record<string, unknown>

interface Creation {
  sent: Record<string, unknown>
  /** The address that returns records with the same name. */
  namesakes?: string | null
}

const UNCHANGEABLE =
  'The first attempt was saved, and cannot be changed here. Reload the page before you add another one.'

/**
 * Saves the record of a form. If the response to a new record was lost, the name check or `find` finds that
 * record. A retry then continues with it instead of creating another one.
 */
export function recordWriter(
  { client, table, wrapper = table, upload }: Pick<FormsOfMaster, 'client' | 'table' | 'wrapper' | 'upload'>,
  {
    address = table,
    find,
    known,
    isNamesake = () => true,
    report,
  }: Pick<FormDefinition, 'address' | 'find' | 'known' | 'isNamesake' | 'report'> = {},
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
      create: async ({ sent }) => {
        try {
          answer = (await client.post(address, { [wrapper]: sent })).data
        } catch (error) {
          if (!upload?.address || !upload.takesForm || !isNotFound(error)) throw error
          await client.post(upload.address, { [wrapper]: [asUploaded(upload, sent)] })
        }
      },
      change: async ({ id }, { sent }) => {
        answer = await change(id, sent).catch((error) => {
          throw upload?.takesForm && isNotFound(error) ? new PartlySavedError(UNCHANGEABLE) : error
        })
      },
    })
  let create: ReturnType<typeof creation> | undefined

  const change = async (id: unknown, sent: object): Promise<Answer> =>
    (await client.put(path`${table}/${id}`, { [wrapper]: sent })).data ?? {}

  async function add(sent: Creation['sent'], namesakes?: string | null): Promise<Answer> {
    answer = undefined
    create ??= creation(Boolean(namesakes))
    let found = await create({ sent, namesakes })
    // An upload does not return the new record, but the surrounding form selects it.
    if (report && answer === undefined && !found)
      found = await create.stored().catch((error) => logFailure('Record after an upload', error))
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

/** Returns a record as a workbook upload sends it: a target type without a unit has the `uom_id` [null]. */
const asUploaded = ({ columns }: Upload, sent: Record<string, unknown>) => {
  const blanks = columns.flatMap(({ field, parent }) =>
    parent?.value && isEmpty(sent[field]) ? [[field, parent.value(null)]] : [],
  )
  return { ...sent, ...Object.fromEntries(blanks) }
}
