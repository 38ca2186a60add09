import { readTimeStamp, STORED_DATE } from '../values/dates'
import { isBlank, sameId, type Id } from '../values/ids'

/** A first and a last day, or only one of them. */
export interface Period {
  from: string | null
  to: string | null
}

/** What is chosen in a filter. */
export type Chosen = Id | Id[] | Period | null

export const isPeriod = (chosen: Chosen | undefined): chosen is Period =>
  chosen instanceof Object && 'from' in chosen

export const amountOf = (chosen: Chosen | undefined): number => {
  if (isPeriod(chosen)) return Number(Boolean(chosen.from || chosen.to))
  return Array.isArray(chosen) ? chosen.length : Number(!isBlank(chosen))
}

/** Returns the same text for two choices that find the same rows. */
const textOf = (chosen: Chosen | undefined): string =>
  JSON.stringify(isPeriod(chosen) ? [chosen.from, chosen.to] : [chosen ?? []].flat().map(String).sort())

export const sameChoice = (one: Chosen | undefined, other: Chosen | undefined): boolean =>
  textOf(one) === textOf(other)

/** Whether a value is among those chosen, or within the chosen period. True if nothing is chosen. */
function agrees(value: unknown, chosen: Chosen | undefined): boolean {
  if (!amountOf(chosen)) return true
  if (!isPeriod(chosen)) return [chosen].flat().some((one) => sameId(one, value as Id))
  const day = readTimeStamp(value)?.format(STORED_DATE)
  return Boolean(day && (!chosen.from || day >= chosen.from) && (!chosen.to || day <= chosen.to))
}

/** Returns the rows that match all filters. Each filter checks the field that its column shows. */
export const narrowedRows = <Row>(
  rows: readonly Row[],
  filters: readonly { key: string; column?: string }[],
  chosen: Record<string, Chosen>,
): Row[] =>
  rows.filter((row) =>
    filters.every(({ key, column = key }) => agrees(Reflect.get(row as object, column), chosen[key])),
  )
