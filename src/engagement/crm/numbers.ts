import { isBlank } from '@/kit/values/ids'

/** What a number field holds, as it is stored: null while it is empty. */
export const toNumber = (typed: string | number | null) => (isBlank(typed) ? null : Number(typed))
