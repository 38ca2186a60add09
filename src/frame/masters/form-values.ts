import { isBlank } from '@/kit/values/ids'
import type { Field } from './definition'

export type FormValues = Record<string, unknown>

export const isEmpty = (value: unknown) => isBlank(value) || (Array.isArray(value) && value.length === 0)

export const blankValues = (fields: readonly Field[]): FormValues =>
  Object.fromEntries(fields.map(({ key, blank }) => [key, blank]))

/** The values that a stored record gives the fields; what it lacks stays blank. */
export const storedValues = (fields: readonly Field[], record: FormValues): FormValues =>
  Object.fromEntries(fields.map(({ key, blank }) => [key, record[key] ?? blank]))

/** What is kept of what stands in the fields: some keep no blanks around their text. */
export const keptValues = (fields: readonly Field[], typed: FormValues): FormValues =>
  Object.fromEntries(
    fields.map((field) => {
      const value = typed[field.key]
      const trims = field.kind === 'text' && field.options.trimmed && typeof value === 'string'
      return [field.key, trims ? value.trim() : value]
    }),
  )
