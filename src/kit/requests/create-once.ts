import { fingerprint } from '../forms/unsaved'
import { copyOf } from '../values/copy-of'
import { isBlank, sameId, type Id } from '../values/ids'
import { foundOrNone, wasRejected } from './rejections'
import { ExplainedError } from './save-failure'

interface WithId {
  id: Id
}

interface Creation<Sent, Found extends WithId, Created extends WithId | void> {
  /**
   * Answers all records that look like the one sent, whoever has stored them. It is asked after a lost answer alone. Where
   * nobody lists such records it answers nothing, and the user is asked before the record is sent again.
   */
  find(sent: Sent): Promise<readonly Found[] | undefined>
  /**
   * The records like it that were there before the first try, such as those that the screen lists; none where there can
   * be no other. Left out, or while they have not been read, nothing tells an older record from the new one: then the
   * user is told to look.
   */
  known?(): readonly WithId[] | undefined
  /** Answers the new record, or nothing where the back end does not say enough of it. */
  create(sent: Sent): Promise<Created>
  /** Writes the present entries into the record of an earlier try. Without it, other entries are another record. */
  change?(record: WithId, sent: Sent): unknown
}

const MAY_BE_SAVED =
  'The server did not answer, but there is a record like this one. Check whether it is yours, and save again only if it is not.'

const NOT_LISTED =
  'The server did not answer, and no list shows whether this was saved. Save again only if you want to send it a second time.'

/**
 * Creates one record, however often its user has to try and whatever is corrected in between: an answer can be lost
 * although the record is stored. After an unclear failure it looks for the record, and the next try changes it where the
 * entries have changed since. Before the first try and after a refusal nobody looks.
 *
 * A colleague can store the very same at the same moment. Such a record is passed over when it names another
 * `created_by` than the one sent, or when `find` tells it apart by its time; else the two cannot be told apart, and the
 * later one counts.
 */
export function createOnce<Sent, Found extends WithId, Created extends WithId | void>({
  find,
  known,
  create,
  change,
}: Creation<Sent, Found, Created>) {
  const former = new Set<string>()
  let isKnown = false
  /** What was sent and has perhaps been stored. */
  let tried: { sent: Sent } | undefined
  let record: Found | Extract<Created, WithId> | undefined
  /** What the record holds; null while a change of it is uncertain. */
  let held: string | null = null

  const note = (records: readonly WithId[]) => records.forEach(({ id }) => former.add(String(id)))

  async function look(sent: Sent) {
    const found = await foundOrNone(find(sent))
    if (!found) {
      tried = undefined
      throw new ExplainedError(NOT_LISTED)
    }
    const alike = found.filter((one) => !former.has(String(one.id)) && !isOthers(one, sent))
    if (!isKnown && alike.length) {
      // Whoever saves again has looked.
      note(alike)
      tried = undefined
      throw new ExplainedError(MAY_BE_SAVED)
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
      if (!record) throw error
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
    /** What is stored, or perhaps stored: a name in it is taken by nobody else. */
    tried: () => tried?.sent,
    /** What an earlier try has stored after all: whoever asks whether a code is free leaves it out. */
    async stored() {
      if (!record && tried) await look(tried.sent)
      return record
    },
  })
}

/** Whatever order a list comes in, what was stored last bears the highest number. */
const newestOf = <Found extends WithId>(records: readonly Found[]) =>
  [...records].sort((one, other) => Number(one.id) - Number(other.id)).at(-1)

const creatorOf = (record: unknown) => (record as { created_by?: Id | null } | undefined)?.created_by

const isOthers = (record: unknown, sent: unknown) =>
  !isBlank(creatorOf(record)) && !isBlank(creatorOf(sent)) && !sameId(creatorOf(record), creatorOf(sent))
