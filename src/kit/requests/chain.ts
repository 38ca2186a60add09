import { fingerprint } from '../forms/unsaved'
import { dropToast, global_push_toast, type Toast } from '../messages/toast'
import { copyOf } from '../values/copy-of'
import { wasRejected } from './rejections'
import { logFailure } from './log'
import { FinalError, PartlySavedError, reasonOf } from './save-failure'

/** One of several steps that build on each other. */
export interface Step<Sent = unknown> {
  /** What its failure means for the user: "The task is closed, but its next date is missing." */
  failure: string
  /**
   * The present entries that the step sends, without the time of day. Once it has succeeded, it is due again when they
   * have changed; a step without them is taken once.
   */
  sends?(): Sent
  /** Whether a try is stored that failed without saying so. Creations do without: they use `createOnce`. */
  isStored?(sent: Sent): Promise<boolean>
  /** No later try can change what it has stored: from then on its page keeps the entries. */
  binds?: boolean
  run(sent: Sent): unknown
}

/** Why steps that build on each other have stopped. */
export interface Stop {
  failure: string
  error: unknown
}

/** What the user is told of it. */
export const stopMessage = ({ failure, error }: Stop) => `${failure} ${reasonOf(error)}`

/**
 * Steps that are taken when their user presses a button, and go on when it is pressed again: those that have failed, and
 * those whose entries have been changed since. Answers what has stopped them, or nothing once all have been taken.
 */
export function resumable(steps: readonly Step[]) {
  /** What each step has stored. */
  const stored = new Map<Step, string>()
  /** What was sent, and has perhaps been stored. */
  const mayBeSaved = new Map<Step, unknown>()

  async function take(step: Step) {
    const sent = copyOf(step.sends?.())
    if (mayBeSaved.has(step) && (await step.isStored?.(mayBeSaved.get(step))))
      stored.set(step, fingerprint(mayBeSaved.get(step)))
    mayBeSaved.delete(step)
    if (stored.get(step) === fingerprint(sent)) return
    try {
      await step.run(sent)
      stored.set(step, fingerprint(sent))
    } catch (error) {
      if (!wasRejected(error)) {
        stored.delete(step)
        mayBeSaved.set(step, sent)
      }
      throw error
    }
  }

  async function run(): Promise<Stop | null> {
    for (const step of steps) {
      try {
        await take(step)
      } catch (error) {
        logFailure(step.failure, error)
        return { failure: step.failure, error }
      }
    }
    return null
  }

  return {
    /** Whether something has been stored already. */
    get hasBegun() {
      return stored.size > 0
    },
    /** Whether a step that binds has been stored, or perhaps. */
    get isBound() {
      return steps.some((step) => step.binds && (stored.has(step) || mayBeSaved.has(step)))
    },
    run,
    /** Runs the steps as one action, which fails with the message of the step that failed. */
    async press(): Promise<void> {
      const stop = await run()
      if (stop) throw new PartlySavedError(stopMessage(stop))
    },
  }
}

/** Such steps behind a button that writes all of them at each press: only a press that was stopped half-way goes on. */
export function repeatable(steps: readonly Step[]) {
  let chain = resumable(steps)
  return {
    get isStopped() {
      return chain.hasBegun
    },
    async run(): Promise<Stop | null> {
      const stop = await chain.run()
      if (!stop) chain = resumable(steps)
      return stop
    },
  }
}

/** A step that is taken once, however often the press is repeated to which it belongs. */
export function runOnce(step: Step): Step {
  let isDone = false
  return {
    ...step,
    async run(sent) {
      if (isDone) return
      await step.run(sent)
      isDone = true
    },
  }
}

/** Offers to go on, by what they are about. */
const offers = new Map<string, Toast>()

/** Takes back the offer to go on: its user has chosen something else meanwhile. */
export const withdrawOffer = (about: string) => dropToast(offers.get(about))

/** Makes it once more: the other choice has come too late, perhaps because the first try is stored. */
export function offerAgain(about: string) {
  const offer = offers.get(about)
  if (!offer?.action) return
  dropToast(offer)
  offers.set(about, global_push_toast(offer.type, offer.message, offer.action))
}

/**
 * Such steps that tell by themselves when one fails: the user reads what that means and can go on from the message,
 * wherever the screen has gone, or from the button that calls this again. Answers whether all steps have been taken; the
 * rest may still follow later. Whoever begins anew with the same record, its address in `about`, does not go on with the
 * earlier try as well.
 */
export function reportingChain(steps: readonly Step[], about?: string): () => Promise<boolean> {
  const chain = resumable(steps)
  let own: Toast | undefined

  return async function run() {
    if (about) withdrawOffer(about)
    const stop = await chain.run()
    if (!stop) {
      if (about) offers.delete(about)
      return true
    }
    if (stop.error instanceof FinalError) {
      global_push_toast('error', stopMessage(stop))
      if (about && offers.get(about) !== own) offerAgain(about)
      return false
    }
    own = global_push_toast('error', stopMessage(stop), { name: 'Try again', run: () => void run() })
    if (about) offers.set(about, own)
    return false
  }
}

/** Takes such steps at once. */
export const runChain = (steps: readonly Step[], about?: string) => reportingChain(steps, about)()
