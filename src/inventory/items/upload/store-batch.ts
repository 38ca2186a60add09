import { global_push_toast } from '@/kit/messages/toast'
import { resumable, stopMessage, type Step } from '@/kit/requests/chain'
import { ExplainedError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { startingStatus, type ItemLevel } from '../approval'
import { signedIn } from '../creator'
import { readItemLevels } from '../read-levels'
import { itemBody } from './batch-bodies'
import type { BatchItem } from './batch-item'
import { breathe } from './breathe'
import { itemStorer } from './store-items'
import { approvalStep, partSteps, type Totals } from './store-parts'

interface Batch {
  items: readonly BatchItem[]
  /** The approval levels. No item may be saved before they are loaded. */
  levels: readonly ItemLevel[]
  totals: Totals
  /** Steps that run once everything is saved. */
  last?: Step[]
}

/**
 * Saves the items of a workbook, and then everything that belongs to them. `run` returns what has stopped it.
 * Calling it again does only what is missing.
 */
export function batchOf({ items, levels, totals, last = [] }: Batch) {
  const storer = itemStorer()
  let levelsNow = levels
  const approval = resumable([approvalStep(storer.ids, () => levelsNow)])
  const parts = [approval, ...partSteps(items, storer.ids, totals).map((step) => resumable([step]))]

  const { run, press } = resumable([
    {
      failure: 'The items were not saved.',
      async run() {
        // Someone may have become an approver since the page was opened.
        if (!storer.hasBegun) levelsNow = await refreshed(levelsNow, readItemLevels)
        const creator = signedIn()
        const status = startingStatus(levelsNow, creator)
        await storer.store(items.map((item) => ({ ...itemBody(item, creator), ...status })))
        totals.items += storer.ids.size
        global_push_toast('success', `${storer.ids.size} Item Saved Successfully`)
      },
    },
    {
      failure: 'The items are saved, but some of their details are not.',
      async run() {
        const begun: ReturnType<(typeof parts)[number]['run']>[] = []
        for (const part of parts) {
          begun.push(part.run())
          // Preparing thousands of rows takes a moment.
          await breathe()
        }
        const stops = await Promise.all(begun)
        const failures = stops.flatMap((stop) => (stop ? stopMessage(stop) : []))
        if (failures.length) throw new ExplainedError(failures.join(' '))
      },
    },
    {
      failure: 'Some items were not saved.',
      run() {
        const missing = items.filter(({ sno }) => !storer.ids.has(sno)).map(({ sno }) => sno)
        if (missing.length) throw new ExplainedError(`The server did not save Sno ${missing.join(', ')}.`)
      },
    },
    ...last,
  ])
  return {
    run,
    press,
    /** Whether items are saved, or may be. They must not be changed until the rest is saved too. */
    get hasBegun() {
      return storer.hasBegun
    },
    /**
     * Whether the user can stop here and complete the items in their forms. Saved items must be sent for
     * approval first.
     */
    get canBeLeft() {
      return !storer.hasBegun || approval.hasBegun
    },
  }
}
