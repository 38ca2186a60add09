import { alike } from '@/kit/values/ids'
import { referenceRefusal, type Reference } from './reference'

/**
 * Whether the reference of a form is free. There is one question for each, although leaving its field and saving both
 * ask; `refuse` tells why it is not.
 */
export function referenceCheck(reference: () => Reference, refuse: (message: string) => unknown) {
  let checked: { sent: Reference; isFree: Promise<boolean> } | undefined
  const forget = () => (checked = undefined)

  function isFree(): Promise<boolean> {
    const sent = reference()
    if (checked && alike(checked.sent, sent, 'reference_type', 'reference_type_value')) return checked.isFree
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
