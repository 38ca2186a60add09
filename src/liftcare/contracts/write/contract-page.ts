import { OvertakenError } from '../../schedules/records/overtaken'
import type { AmcProfile } from '../../schedules/workbench/profile'
import type { Agreement } from './contract-sets'
import type { DepositEntry } from './deposit-entry'

/** Everything that a page for writing a contract needs. */
export interface ContractPage {
  profile: AmcProfile
  agreement: Agreement
  deposit?: DepositEntry
}

/**
 * Thrown if no contract can be written. The page shows the message in place of its steps or, during a save,
 * with a button that loads the page again.
 */
export class NoContractError extends OvertakenError {
  constructor(
    message: string,
    /** The id of the user's own draft for these lifts, which can be continued instead. */
    readonly draft?: number,
  ) {
    super(message)
  }
}
