import type { Step } from '@/kit/requests/chain'
import { FinalError } from '@/kit/requests/save-failure'
import { answerOr, refreshed } from '@/kit/requests/shared-record'

/** Thrown if someone else has changed the record since it was loaded. */
export class OvertakenError extends FinalError {}

interface Versioned {
  version: number | null
  status: string
  lift_ids: readonly number[]
}

const overtaken = () => new OvertakenError('Someone else has changed this in the meantime.')

/**
 * Runs before the first save of a page and stops it if someone else has changed the record, so that their
 * entries do not get mixed. Later saves are only checked again after `lookAgain`.
 */
export function unlessChanged(
  hasChanged: () => Promise<boolean>,
): Step & { run(): Promise<void>; lookAgain(): void } {
  let isChecked = false
  return {
    failure: 'Nothing was saved.',
    async run() {
      if (isChecked) return
      if (await answerOr(false, hasChanged)) throw overtaken()
      isChecked = true
    },
    lookAgain: () => void (isChecked = false),
  }
}

/**
 * Runs before the saves of a page whose record has versions, and stops them if someone else has changed the
 * record. From the second run on, the page's own new version and statuses are accepted.
 */
export function unlessOvertaken(
  read: Versioned,
  look: () => Promise<Versioned>,
  ownStatuses: string[] = [],
): Step {
  let [version, statuses] = [Number(read.version), [read.status]]
  const lifts = String(read.lift_ids)
  return {
    failure: 'Nothing was saved.',
    async run() {
      const now = await refreshed(read, look)
      const isSame = statuses.includes(now.status) && String(now.lift_ids) === lifts
      if (!isSame || Number(now.version) > version) throw overtaken()
      version = Number(read.version) + 1
      statuses = [read.status, ...ownStatuses]
    },
  }
}

/**
 * Runs before every save of a page that creates a record, and stops it if the record was submitted elsewhere
 * in the meantime. Call `submitted` when this page submits it, so that its own retries can continue.
 */
export function whileDraft(
  id: () => number,
  look: (id: number) => Promise<{ status: string }>,
): Step & { submitted(): void } {
  let isOwn = false
  return {
    failure: 'Nothing was saved.',
    async run() {
      if (isOwn || !id()) return
      const status = await answerOr('Incomplete', async () => (await look(id())).status)
      if (!status.endsWith('Incomplete')) throw new FinalError('This has already been submitted.')
    },
    submitted: () => void (isOwn = true),
  }
}
