import { isBlank } from '@/kit/values/ids'

/** The percentage earned for work that is late by this many days. A band without `to` has no end. */
export interface ScoreBand {
  from: number | string | null
  to: number | string | null
  percentage: number | string | null
}

/** The score as saved with an allocation. */
export interface TicketScore {
  time_taken_to_close: number
  without_slab: number
  with_slab: number | string | null
  slab_flag: boolean
}

const DAY = 24 * 60 * 60 * 1000

const isSet = (limit: ScoreBand['to']) => !isBlank(limit) && Number(limit) !== 0

function matches({ from, to }: ScoreBand, delay: number) {
  if (!isSet(from) || Number(from) > delay) return false
  return to === null || to === undefined || (isSet(to) && delay <= Number(to))
}

/** Returns the percentage for a delay. Bands without an end are tried first, then the others by their end. */
function earned(bands: ScoreBand[], delay: number) {
  const inOrder = [...bands].sort((a, b) => Number(a.to ?? 0) - Number(b.to ?? 0))
  return inOrder.find((band) => matches(band, delay))?.percentage ?? null
}

/** Returns the score for finishing now. `time_taken_to_close` is the delay in days, and negative if early. */
export function ticketScore(due: Date, now: Date, bands: ScoreBand[]): TicketScore {
  const delay = (now.getTime() - due.getTime()) / DAY
  return {
    time_taken_to_close: delay,
    without_slab: delay > 0 ? 0 : 100,
    with_slab: earned(bands, delay),
    slab_flag: bands.length > 0,
  }
}
