import { isBlank } from '@/kit/values/ids'

/** Returns the value of a number field as it is saved: null if it is empty. */
export const toNumber = (typed: string | number | null) => (isBlank(typed) ? null : Number(typed))
