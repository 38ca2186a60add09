export type StatusColours = Record<'background' | 'color', string>

export const BLUE: StatusColours = { background: '#e4edfc', color: '#1a4fae' }
export const AMBER: StatusColours = { background: '#fcefd6', color: '#855000' }
export const GREEN: StatusColours = { background: '#dff3e6', color: '#14663a' }
export const RED: StatusColours = { background: '#fce6e7', color: '#ab2530' }
export const GREY: StatusColours = { background: '#ebedf1', color: '#4a5462' }

const all = (colours: StatusColours, ...statuses: string[]) =>
  statuses.map((status) => [status, colours] as const)

/** Lists complete texts, because "Not Approved" must not look like "Approved". */
const COLOURS = new Map([
  // Someone works on it, now or at a set time.
  ...all(BLUE, 'assigned', 'reassigned', 'in progress', 'incomplete', 'scheduled', 'start'),
  // Someone has to approve, answer, correct or renew it first.
  ...all(AMBER, 'open', 'raised', 'pending', 'just created', 'created', 'generated', 'technical approved'),
  ...all(AMBER, 'hold', 'on hold', 'awaiting response', 'not completed', 'resubmitted'),
  ...all(AMBER, 'reopen', 'reopened', 'dfr', 'anr', 'expiry'),
  ...all(GREEN, 'approved', 'accepted', 'live', 'completed', 'closed', 'attended'),
  ...all(RED, 'rejected', 'reject', 'cancelled', 'cancel', 'abandoned', "couldn't completed"),
  // A quotation is finished then, but a contract may still be waiting for approval.
  ...all(GREY, 'contract created'),
])

const MEANINGS = new Map([
  ['DFR', 'Due for renewal'],
  ['ANR', 'Contract ends today'],
])

/** Returns what an abbreviated status stands for. */
export const statusMeaning = (text: string) => MEANINGS.get(text)

/** The kind of record can be part of the status, such as "Contract Approved". */
const KIND = /^(contract|customer|deposit|lift|quotation|realization|ticket) /

/** Returns the colours of a status, whatever the record. A status that is not listed is grey. */
export function statusColours(text: string): StatusColours {
  const status = text.toLowerCase()
  return COLOURS.get(status) ?? COLOURS.get(status.replace(KIND, '')) ?? GREY
}
