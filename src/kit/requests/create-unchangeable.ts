import { fingerprint } from '../forms/unsaved'
import { ExplainedError } from './save-failure'

/** What `createOnce` returns. */
interface Creator<Sent, Created> {
  (sent: Sent): Promise<Created>
  tried(): Sent | undefined
  stored(): Promise<unknown>
}

/**
 * Creates records that cannot be changed later, one after the other. If the user corrects the data after a
 * lost response although the record was saved, a message says what was saved. Saving again then creates
 * another record.
 */
export function createUnchangeable<Sent, Created>(
  begin: () => Creator<Sent, Created>,
  messageFor: (stored: Sent) => string,
) {
  let creator = begin()

  async function create(sent: Sent): Promise<Created> {
    const former = creator.tried()
    if (former && fingerprint(former) !== fingerprint(sent) && (await creator.stored())) {
      creator = begin()
      throw new ExplainedError(messageFor(former))
    }
    const record = await creator(sent)
    creator = begin()
    return record
  }

  return Object.assign(create, {
    /** Returns the data that may have been saved. Duplicate checks have to ignore it. */
    tried: () => creator.tried(),
    /** Returns the record of an earlier attempt, if it was saved after all. */
    stored: () => creator.stored(),
  })
}
