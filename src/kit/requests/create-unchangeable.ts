import { fingerprint } from '../forms/unsaved'
import { ExplainedError } from './save-failure'

/** What `createOnce` answers. */
interface Creator<Sent, Created> {
  (sent: Sent): Promise<Created>
  tried(): Sent | undefined
  stored(): Promise<unknown>
}

/**
 * Creates records that cannot be changed afterwards, one after the other. Whoever has corrected the entries of a try whose
 * answer was lost is told what is stored, as `told` says; saved once more, they are another record.
 */
export function createUnchangeable<Sent, Created>(
  begin: () => Creator<Sent, Created>,
  told: (stored: Sent) => string,
) {
  let creator = begin()

  async function create(sent: Sent): Promise<Created> {
    const former = creator.tried()
    if (former && fingerprint(former) !== fingerprint(sent) && (await creator.stored())) {
      creator = begin()
      throw new ExplainedError(told(former))
    }
    const record = await creator(sent)
    creator = begin()
    return record
  }

  return Object.assign(create, {
    /** What is perhaps stored: a name in it is taken by nobody else. */
    tried: () => creator.tried(),
    /** Whether an earlier try has stored its record after all. */
    stored: () => creator.stored(),
  })
}
