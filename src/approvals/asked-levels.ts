import { answerOr } from '@/kit/requests/shared-record'
import { latestOf, today } from '@/kit/values/dates'
import { isBlank, type Id } from '@/kit/values/ids'
import { validityOf, type Validity } from './levels'

async function readAsked<Level extends Validity & { id: Id }>(
  levels: Level[],
  readSentOn: () => Promise<string | null | undefined>,
): Promise<Level[]> {
  const day = today()
  const dates = await Promise.all(levels.map(validityOf))
  const hasEnded = dates.some(({ effective_to: to }) => !isBlank(to) && to! < day)
  const known = hasEnded ? latestOf(await readSentOn()) : undefined
  // A receipt can have a later date than the day on which it was booked.
  const sentOn = known && known <= day ? known : ''
  return levels.filter((_, place) => {
    const { effective_from: from, effective_to: to } = dates[place]!
    return (isBlank(from) || from! <= day) && (isBlank(to) || to! >= sentOn)
  })
}

/**
 * Returns a function that leaves out levels whose approvers were not asked about a record: those that begin after
 * today, or had ended when it was sent for approval. `readSentOn` loads that day, and is only called if a level has
 * ended. If a request fails, all levels count.
 */
export const askedLevels =
  (readSentOn: () => Promise<string | null | undefined>) =>
  <Level extends Validity & { id: Id }>(levels: Level[]): Promise<Level[]> =>
    answerOr(levels, () => readAsked(levels, readSentOn))
