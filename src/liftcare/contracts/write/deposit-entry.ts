import { reactive } from 'vue'
import { fingerprint } from '@/kit/forms/unsaved'
import { repeatable } from '@/kit/requests/chain'
import type { Outcome } from '../../schedules/workbench/profile'
import { written } from '../../schedules/workbench/written'
import { depositForm, emptyDeposit, hasEntries, type Deposit, type StoredDeposit } from '../deposits/deposit'
import { depositWriter } from '../deposits/store-deposit'

export type DepositEntry = ReturnType<typeof depositEntry>

/** The deposit beside a contract that is being written. It is stored by itself: not every contract has one. */
export function depositEntry(contract: () => number, stored?: StoredDeposit) {
  const entries: Deposit = reactive(stored ? depositForm(stored) : emptyDeposit())
  const write = depositWriter(contract, stored)
  let held = fingerprint(entries)
  const isUnsaved = () => held !== fingerprint(entries) && (Boolean(stored) || hasEntries(entries))

  const press = repeatable([
    {
      failure: 'The deposit was not saved.',
      sends: () => entries,
      async run(sent) {
        await write(sent as Deposit)
        held = fingerprint(sent)
      },
    },
  ])
  const save = () => written(press, 'Deposit saved successfully')

  return {
    entries,
    /** Nobody changes what has been decided on. */
    isDecided: Boolean(stored && stored.status !== 'Deposit Created'),
    isUnsaved,
    save,
    /** What was typed and not stored yet goes before the contract itself. */
    before:
      (submit: () => Promise<Outcome>): (() => Promise<Outcome>) =>
      async () => {
        const outcome = isUnsaved() ? await save() : 'done'
        return outcome === 'done' ? submit() : outcome
      },
  }
}
