import { sameId, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'

export interface TicketCategory {
  id: Id
  tcatg: string
}

/** The visits of one ticket category for lifts with a policy type, as they are saved. */
export interface DefinitionLine {
  visit_type_id: Id | null
  frequency_ids: Id[] | null
  /** The server sends true and false, or 1 and 0. */
  mandatory_flag: boolean | number | null
  /** The days from the start of the maintenance period to the first visit. */
  amc_date_add: number | null
}

/** A line in the form. */
export interface VisitLine {
  type_id: Id | null
  frequency_id: Id[]
  amc_date_add: string
  mandatory_flag: boolean
}

export const blankVisit = (): VisitLine => ({
  type_id: null,
  frequency_id: [],
  amc_date_add: '',
  mandatory_flag: false,
})

export const editedLine = (line: DefinitionLine): VisitLine => ({
  type_id: line.visit_type_id,
  frequency_id: line.frequency_ids ?? [],
  amc_date_add: String(line.amc_date_add ?? ''),
  mandatory_flag: isOn(line.mandatory_flag),
})

/** Returns the number of days: 0 for an empty string, null for one that is not a number. */
export const days = (text: string) => {
  const value = Number(text)
  return Number.isNaN(value) ? null : value
}

export const storedLine = (line: VisitLine, policy: Id): DefinitionLine & { policy_id: Id } => ({
  policy_id: policy,
  visit_type_id: line.type_id,
  frequency_ids: line.frequency_id,
  mandatory_flag: line.mandatory_flag,
  amc_date_add: days(line.amc_date_add),
})

/** Returns the ticket categories that each line can choose: those that no earlier line uses. */
export function categoryChoices(lines: readonly VisitLine[], categories: readonly TicketCategory[]) {
  let free = categories
  return lines.map(({ type_id }) => {
    const offered = free
    free = free.filter(({ id }) => !sameId(id, type_id))
    return offered
  })
}
