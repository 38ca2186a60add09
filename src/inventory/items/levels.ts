import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'

/** The five levels by which items are classified, broadest first, as named in code settings. */
const LEVELS = ['Division', 'Section', 'Item Category', 'Item Type', 'Item Classification'] as const

export type Level = (typeof LEVELS)[number]

export interface CodedRow {
  id: Id
  code?: string | null
}

/** Returns the code of the record chosen on a level, or "" if the loaded list does not contain it. */
export const codeOf = (rows: readonly CodedRow[], chosen: Id | null | undefined): string =>
  rows.find(({ id }) => sameId(id, chosen))?.code ?? ''

const PARTS = ['first_part', 'second_part', 'third_part', 'fourth_part', 'fifth_part'] as const

/** The levels whose codes make up an item code. Parts that name no level add nothing. */
export type CodeSetting = Partial<Record<(typeof PARTS)[number], string | null>>

/** Returns the levels that make up an item code: in the order of the setting, or by default all of them. */
export const codedLevels = (setting?: CodeSetting): readonly unknown[] =>
  setting ? PARTS.map((part) => setting[part]) : LEVELS

/** Builds an item code from the codes of its levels. */
export const itemCode = (codes: ReadonlyMap<Level, string>, setting?: CodeSetting): string =>
  codedLevels(setting)
    .map((level) => codes.get(level as Level) ?? '')
    .join('')

/** Whether items of this section have a content in litres. */
export const isLitreSection = (sectionName: string | null | undefined) =>
  sameText(sectionName, 'alcoholic beverages')
