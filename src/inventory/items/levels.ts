import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'

/** The five levels by which items are sorted, the widest first, under the names that a code setting gives them. */
const LEVELS = ['Division', 'Section', 'Item Category', 'Item Type', 'Item Classification'] as const

export type Level = (typeof LEVELS)[number]

export interface CodedRow {
  id: Id
  code?: string | null
}

/** The code of the record chosen on a level; a choice that is not on the list at hand has none. */
export const codeOf = (rows: readonly CodedRow[], chosen: Id | null | undefined): string =>
  rows.find(({ id }) => sameId(id, chosen))?.code ?? ''

const PARTS = ['first_part', 'second_part', 'third_part', 'fourth_part', 'fifth_part'] as const

/** The levels whose codes make up an item code; a part that names no level adds nothing. */
export type CodeSetting = Partial<Record<(typeof PARTS)[number], string | null>>

/** The levels that make up an item code: in the order of the setting, else in their own. */
export const codedLevels = (setting?: CodeSetting): readonly unknown[] =>
  setting ? PARTS.map((part) => setting[part]) : LEVELS

/** The code of an item, out of the codes of its levels. */
export const itemCode = (codes: ReadonlyMap<Level, string>, setting?: CodeSetting): string =>
  codedLevels(setting)
    .map((level) => codes.get(level as Level) ?? '')
    .join('')

/** Whether items of a section carry a content in litres. */
export const isLitreSection = (sectionName: string | null | undefined) =>
  sameText(sectionName, 'alcoholic beverages')
