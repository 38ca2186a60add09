import type { LiftEntry } from '../lift-entry'
import type { AmcProfile } from './profile'

/** The usual steps for writing a quotation or contract. */
export const STEPS = [
  { value: 'periods', title: 'AMC Details' },
  { value: 'payment', title: 'Payment Details' },
  { value: 'visits', title: 'Visit Schedule' },
  { value: 'scope', title: 'Scope Of Work' },
  { value: 'terms', title: 'Terms and Conditions' },
]

interface Opened {
  id: number
  /** Whether the user decides on the record, and whether this page has sent it for approval. */
  decides: boolean
  isSent: boolean
}

/** Returns the lifts in scope. Their own pages lead back to the page where the record is edited. */
export const scopeIn =
  (name: 'Quotation' | 'Contract') =>
  (lifts: readonly LiftEntry[], opened: () => Opened): AmcProfile['scope'] =>
  () => {
    const { id, decides, isSent } = opened()
    return {
      lift_Dataset: lifts.map(({ lift_id, lift_code, policy_name }, place) => ({
        sno: place + 1,
        lift_id,
        lift_code,
        policy_name,
      })),
      quotation_id: id,
      name,
      type: 'Edit',
      approval_flag: decides,
      approval_process_flag: isSent,
    }
  }
