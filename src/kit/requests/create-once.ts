import { fingerprint } from '../forms/unsaved'
import { copyOf } from '../values/copy-of'
import { isBlank, sameId, type Id } from '../values/ids'
import { foundOrNone, wasRejected } from './rejections'
import { asRepeatable, ExplainedError, UnclearError } from './save-failure'

interface WithId {
  id: Id
}

interface Creation<Sent, Found extends WithId, Created extends WithId | void> {
  /**
   * Returns all records that look like the one sent, whoever has created them. Returns undefined if the
   * server offers no list of such records: the user is then asked before the record is sent again. Only
   * called after an attempt that may have been saved, but returned no record.
   */
  find(sent: Sent): Promise<readonly Found[] | undefined>
  /**
   * Returns the records that existed before the first attempt, such as those listed on the screen. Returns an
   * empty list if no other record can look the same, for example because names are unique. If it is missing
   * or returns undefined, a similar record may be an older one, so the user is asked to check.
   */
  known?(): readonly WithId[] | undefined
  /** Returns the new record, or nothing if the response does not contain it. */
  create(sent: Sent): Promise<Created>
  /** Updates the record of an earlier attempt. Without it, changed data creates another record. */
  change?(record: WithId, sent: Sent): unknown
}

const MAY_BE_SAVED =
  'The server did not answer, but there is a record like this one. Check whether it is yours, and save again only if it is not.'

const NOT_LISTED =
  'The server did not answer, and no list shows whether it was. Save again only if you want to send it a second time.'

/**
 * Creates one record, however often the user has to try and whatever is corrected in between. The response
 * may have been lost after the server saved the record. So after an unclear failure it searches for the
 * record, and the next attempt updates it if the data has changed. It does not search before the first
 * attempt, nor after a rejection.
 *
 * A colleague may create the very same record at the same moment. Their record is skipped if its `created_by`
 * differs from the one sent, or if `find` leaves it out. Otherwise the newest record found is used.
 */
export function createOnce<Sent, Found extends WithId, Created extends WithId | void>({
  find,
  known,
  create,
  change,
}: Creation<Sent, Found, Created>) {
  const former = new Set<string>()
  let isKnown = false
  /** What was sent and may have been saved. */
  let tried: { sent: Sent } | undefined
  let record: Found | Extract<Created, WithId> | undefined
  /** What the record contains; null while a change may or may not have been saved. */
  let held: string | null = null

  const note = (records: readonly WithId[]) => records.forEach(({ id }) => former.add(String(id)))

  async function look(sent: Sent) {
    const found = await foundOrNone(find(sent))
    if (!found) {
      tried = undefined
      throw new UnclearError(NOT_LISTED)
    }
    const alike = found.filter((one) => !former.has(String(one.id)) && !isOthers(one, sent))
    if (!isKnown && alike.length) {
      // If the user saves again, they have checked.
      note(alike)
      tried = undefined
      throw new UnclearError(MAY_BE_SAVED)
    }
    record = newestOf(alike)
    held = fingerprint(sent)
  }

  async function store(sent: Sent) {
    if (!tried) {
      const before = known?.()
      isKnown = Boolean(before)
      note(before ?? [])
    }
    tried = { sent }
    try {
      record = ((await create(sent)) ?? undefined) as typeof record
      held = fingerprint(sent)
    } catch (error) {
      if (wasRejected(error)) tried = undefined
      else
        await look(sent).catch((reason: unknown) => {
          if (reason instanceof ExplainedError) throw reason
        })
      if (!record) throw asRepeatable(error)
    }
  }

  async function save(entries: Sent): Promise<Found | Created> {
    const sent = copyOf(entries)
    if (!record && tried) await look(tried.sent)
    const isCorrected = record && held !== fingerprint(sent)
    if (isCorrected && !change) record = tried = undefined
    if (!record) await store(sent)
    else if (isCorrected) {
      held = null
      tried = { sent }
      await change!(record, sent)
      held = fingerprint(sent)
    }
    return record as Found | Created
  }

  return Object.assign(save, {
    /** Returns the data that has been saved, or may have been. Duplicate checks have to ignore it. */
    tried: () => tried?.sent,
    /** Returns the record of an earlier attempt, if any. Duplicate checks have to ignore it. */
    async stored() {
      if (!record && tried) await look(tried.sent)
      return record
    },
  })
}

/** Returns the record with the highest id, which is the latest. */
const newestOf = <Found extends WithId>(records: readonly Found[]) =>
  [...records].sort((one, other) => Number(one.id) - Number(other.id)).at(-1)

const creatorOf = (record: unknown) => (record as { created_by?: Id | null } | undefined)?.created_by

const isOthers = (record: unknown, sent: unknown) =>
  !isBlank(creatorOf(record)) && !isBlank(creatorOf(sent)) && !sameId(creatorOf(record), creatorOf(sent))
