import { reactive } from 'vue'
import { fingerprint } from '@/kit/forms/unsaved'
import { repeatable } from '@/kit/requests/chain'
import { FinalError } from '@/kit/requests/save-failure'
import type { Outcome } from '../../schedules/workbench/profile'
import { written } from '../../schedules/workbench/written'
import { depositForm, emptyDeposit, hasEntries, type Deposit, type StoredDeposit } from '../deposits/deposit'
import { depositWriter } from '../deposits/store-deposit'

export type DepositEntry = ReturnType<typeof depositEntry>

/** Handles the deposit of a contract that is being written. It is saved separately. */
export function depositEntry(contract: () => number, stored?: StoredDeposit) {
  const entries: Deposit = reactive(stored ? depositForm(stored) : emptyDeposit())
  const write = depositWriter(contract, stored)
  let held = fingerprint(entries)
  /** Checks the fields, if they are on the page. A half-typed date would otherwise be saved as none. */
  let areValid = async () => true
  const isUnsaved = () => held !== fingerprint(entries) && (Boolean(stored) || hasEntries(entries))

  const press = repeatable([
    {
      failure: 'The deposit was not saved.',
      sends: () => entries,
      async run(sent) {
        if (!(await areValid())) throw new FinalError('Correct the marked entries.')
        await write(sent as Deposit)
        held = fingerprint(sent)
      },
    },
  ])
  const save = () => written(press, 'Deposit saved successfully')

  return {
    entries,
    /** Whether someone has decided on the deposit. It can then no longer be changed. */
    isDecided: Boolean(stored && stored.status !== 'Deposit Created'),
    /** Whether saving changes the saved deposit into the other kind. */
    isTurned: () => write.isTurned(entries),
    checkWith: (check: typeof areValid) => void (areValid = check),
    isUnsaved,
    save,
    /** Returns a function that saves a changed deposit before it submits the contract. */
    before:
      (submit: () => Promise<Outcome>): (() => Promise<Outcome>) =>
      async () => {
        const outcome = isUnsaved() ? await save() : 'done'
        return outcome === 'done' ? submit() : outcome
      },
  }
}
