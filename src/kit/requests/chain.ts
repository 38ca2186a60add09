import { fingerprint } from '../forms/unsaved'
import { dropToast, global_push_toast, type Toast } from '../messages/toast'
import { copyOf } from '../values/copy-of'
import { wasRejected } from './rejections'
import { logFailure } from './log'
import { FinalError, PartlySavedError, withReason } from './save-failure'

/** One of several steps that build on each other. */
export interface Step<Sent = unknown> {
  /** What it means to the user if the step fails: "The task is closed, but its next date is missing." */
  failure: string
  /**
   * Returns the data that the step sends. It must not contain the current time: after a success, the step
   * only runs again if this data has changed. Without `sends`, it does not run again after a success.
   */
  sends?(): Sent
  /**
   * Checks whether a failed attempt was saved, because its response may have been lost. Steps that create
   * records use `createOnce` instead.
   */
  isStored?(sent: Sent): Promise<boolean>
  /**
   * Whether a later attempt cannot change what the step has saved. The page then makes its fields read-only.
   */
  binds?: boolean
  run(sent: Sent): unknown
}

/** Returns steps that do nothing unless `isDue` returns true when they run. */
export const onlyWhen = (isDue: () => boolean, steps: readonly Step[]): Step[] =>
  steps.map((step) => ({ ...step, run: (sent) => isDue() && step.run(sent) }))

/** Why a series of steps has stopped. */
export interface Stop {
  failure: string
  error: unknown
}

/** Returns the message for the user when steps have stopped. */
export const stopMessage = ({ failure, error }: Stop) => withReason(failure, error)

/**
 * Runs steps in order. Running them again skips those that have succeeded, unless their data has changed.
 * `run` returns what has stopped them, or null.
 */
export function resumable(steps: readonly Step[]) {
  /** What each step has saved. */
  const stored = new Map<Step, string>()
  /** The data of failed steps that may have been saved, because the response was lost. */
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
    /** Whether anything has been saved. */
    get hasBegun() {
      return stored.size > 0
    },
    /** Whether a step that `binds` has been saved, or may have been. */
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

/** Runs all steps at every press of a button. After a failure, the next press continues from there instead. */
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

/** Returns a step that does nothing once it has succeeded, however often the steps are run. */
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

/** The messages that offer to try again, by the record they are about. */
const offers = new Map<string, Toast>()

/** Removes the offer to try again, because the user has chosen something else. */
export const withdrawOffer = (about: string) => dropToast(offers.get(about))

/** Shows a withdrawn offer to try again, because what the user has chosen instead came too late. */
export function offerAgain(about: string) {
  const offer = offers.get(about)
  if (!offer?.action) return
  dropToast(offer)
  offers.set(about, global_push_toast(offer.type, offer.message, offer.action))
}

/**
 * Returns a function that runs the steps, and returns whether all have succeeded. After a failure, calling it
 * again continues from there. So does "Try again" in its message, even on another page. The message for a
 * `FinalError` has no such button. If `about` contains the address of the record, starting over with that
 * record removes the offer of an earlier chain.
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

/** Runs the steps, and shows a message from which the user can continue if one fails. */
export const runChain = (steps: readonly Step[], about?: string) => reportingChain(steps, about)()
