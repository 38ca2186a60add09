import type { Step } from '@/kit/requests/chain'
import { FinalError } from '@/kit/requests/save-failure'
import { secondLook } from '@/kit/requests/shared-record'

/** A colleague has saved the record since it was read. */
export class OvertakenError extends FinalError {}

interface Versioned {
  version: number | null
  status: string
  lift_ids: readonly number[]
}

const overtaken = () => new OvertakenError('Someone else has changed this in the meantime.')

/**
 * Goes before the first write of a page: what two people write would be mixed. A page that stays open and knows what it
 * has written itself can `lookAgain`.
 */
export function unlessChanged(
  hasChanged: () => Promise<boolean>,
): Step & { run(): Promise<void>; lookAgain(): void } {
  let isChecked = false
  return {
    failure: 'Nothing was saved.',
    async run() {
      if (isChecked) return
      const { isOther } = await secondLook({ isOther: false }, async () => ({ isOther: await hasChanged() }))
      if (isOther) throw overtaken()
      isChecked = true
    },
    lookAgain: () => void (isChecked = false),
  }
}

/**
 * Goes before every press of a page that makes the next version of a record. Once the page has written, the record has
 * that version, and perhaps one of the statuses that come with it.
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
      const now = await secondLook(read, look)
      const isSame = statuses.includes(now.status) && String(now.lift_ids) === lifts
      if (!isSame || Number(now.version) > version) throw overtaken()
      version = Number(read.version) + 1
      statuses = [read.status, ...ownStatuses]
    },
  }
}

/**
 * Goes before every press of a page that makes a record: left open, it would write over what was finished meanwhile where
 * stored ones are changed. Whatever the page itself has `submitted` can go on.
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
      const { status } = await secondLook({ status: 'Incomplete' }, () => look(id()))
      if (!status.endsWith('Incomplete')) throw new FinalError('This has already been submitted.')
    },
    submitted: () => void (isOwn = true),
  }
}
