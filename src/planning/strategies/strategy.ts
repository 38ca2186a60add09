import type { Id } from '@/kit/values/ids'

/** A strategy for some goals, as it is saved. */
export interface Strategy {
  id: Id
  goal_ids: Id[]
  objectives_id: Id | null
  strategys_id: Id | null
  description: string | null
  start_date: string | null
  end_date: string | null
  department_id: Id | null
  budget: string | null
}

/** A strategy as lists contain it, with names instead of ids. */
export interface ListedStrategy {
  id: Id
  /** The names of its goals. */
  goal_ids_list: string[]
  objective_name: string | null
  strategy_name: string | null
  description: string | null
  budget: string | null
  start_date: string | null
  end_date: string | null
  responsible_dep: string | null
}

export interface DescriptionLine {
  description: string
}

/** Splits a description into lines. It is saved as one string, with commas between the lines. */
export const descriptionLines = (text: string | null): DescriptionLine[] =>
  (text ?? '').split(',').map((description) => ({ description }))

export const descriptionText = (lines: readonly DescriptionLine[]) =>
  lines.map(({ description }) => description).join(',')
