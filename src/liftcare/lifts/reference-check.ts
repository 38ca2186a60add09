import { sameValues } from '@/kit/values/ids'
import { referenceRefusal, type Reference } from './reference'

/**
 * Checks whether the reference in a form is free. Leaving the field and saving share one request. `refuse`
 * receives the reason if the reference is not free.
 */
export function referenceCheck(reference: () => Reference, refuse: (message: string) => unknown) {
  let checked: { sent: Reference; isFree: Promise<boolean> } | undefined
  const forget = () => (checked = undefined)

  function isFree(): Promise<boolean> {
    const sent = reference()
    if (checked && sameValues(checked.sent, sent, 'reference_type', 'reference_type_value'))
      return checked.isFree
    const check = async () => {
      const refusal = await referenceRefusal(sent)
      if (!refusal) return true
      forget()
      await refuse(refusal)
      return false
    }
    const isFree = check().catch((error) => {
      forget()
      throw error
    })
    checked = { sent, isFree }
    return isFree
  }
  return { isFree, forget }
}
