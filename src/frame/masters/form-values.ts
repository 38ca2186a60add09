import { isBlank } from '@/kit/values/ids'
import type { Field } from './definition'

export type FormValues = Record<string, unknown>

export const isEmpty = (value: unknown) => isBlank(value) || (Array.isArray(value) && value.length === 0)

export const blankValues = (fields: readonly Field[]): FormValues =>
  Object.fromEntries(fields.map(({ key, blank }) => [key, blank]))

/** Returns the field values of a saved record. Missing ones are blank. */
export const storedValues = (fields: readonly Field[], record: FormValues): FormValues =>
  Object.fromEntries(fields.map(({ key, blank }) => [key, record[key] ?? blank]))

/** Returns the values to save: some fields remove the spaces around their text. */
export const keptValues = (fields: readonly Field[], typed: FormValues): FormValues =>
  Object.fromEntries(
    fields.map((field) => {
      const value = typed[field.key]
      const trims = field.kind === 'text' && field.options.trimmed && typeof value === 'string'
      return [field.key, trims ? value.trim() : value]
    }),
  )
