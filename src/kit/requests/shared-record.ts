import { copyOf } from '../values/copy-of'
import { sameId, type Id } from '../values/ids'
import { isOff, isOn } from '../values/switches'
import { logFailure } from './log'
import { mergeLists, versionOf } from './merge-lists'
import { ifFound } from './rejections'
import { FinalError, ExplainedError } from './save-failure'

interface Change<Stored, Answer> {
  /** The record as the screen has it. */
  held: Stored
  /** Loads the record again. Leave it out if the server offers no call for that. */
  look?(): Promise<Seen<Stored>>
  /**
   * Returns why the record can no longer be changed, such as "This ticket has been closed in the meantime."
   */
  obstacle?(now: Stored): string | false | null | undefined
  /** Saves the change, based on the record as it is now. */
  write(now: Stored): Promise<Answer>
}

/** A record that was loaded again. It may lack fields that the screen has. */
type Seen<Stored> = Partial<Stored> | null | undefined

/** Changes a record that others may have changed since it was loaded. Loads it again just before saving. */
export async function changeShared<Stored extends object, Answer>({
  held,
  look,
  obstacle,
  write,
}: Change<Stored, Answer>) {
  const now = await refreshed(held, look)
  const reason = obstacle?.(now)
  if (reason) throw new FinalError(reason)
  return write(now)
}

/**
 * Returns the record as it is saved now. Fields that `look` does not return stay as they are in `held`. If
 * `look` fails or finds nothing, this returns `held`, so that a failed reload never stops a save. Only a
 * `FinalError` thrown by `look` does.
 */
export async function refreshed<Stored extends object>(
  held: Stored,
  look?: () => Promise<Seen<Stored>>,
): Promise<Stored> {
  try {
    const seen = await look?.()
    if (!seen || Array.isArray(held)) return Array.isArray(seen) ? (seen as Stored) : held
    const members = Object.entries(seen).filter(([, value]) => value !== undefined)
    return { ...held, ...Object.fromEntries(members) }
  } catch (error) {
    if (error instanceof FinalError) throw error
    logFailure('Second look', error)
    return held
  }
}

/** Like `refreshed`, for a single value: returns `fallback` if `ask` fails or returns undefined. */
export async function answerOr<Answer>(
  fallback: Answer,
  ask: () => Promise<Answer | undefined>,
): Promise<Answer> {
  return (await refreshed({ answer: fallback }, async () => ({ answer: await ask() }))).answer
}

/**
 * For `look`: returns the record from the list that contained it when the screen opened. If it is gone,
 * someone else has dealt with it, and `gone` is the message. The list has to be complete, and loaded with the
 * same request as before, so a 404 means that nothing is left in it.
 */
export async function stillListed<Row extends { id: Id }>(
  read: () => Promise<readonly Row[]>,
  { id }: { id: Id },
  gone: string,
): Promise<Row> {
  const row = ((await ifFound(read())) ?? []).find((one) => sameId(one.id, id))
  if (!row) throw new FinalError(gone)
  return row
}

/**
 * Returns a function that merges a form with the record as it is saved now. What the user has not changed
 * takes the saved values, and lists keep the rows of both. If both have changed the same `named` field, or
 * the same row in it, the user is told once. Saving again then replaces the other person's version. `others`
 * is the common name of all other fields. Without it, the user's version of these fields replaces theirs
 * without a message. `read`, `form` and `now` have to be made in the same way.
 */
export function sharedEntries<Form extends object>(
  read: Form,
  named: { readonly [Field in keyof Form]?: string },
  others?: string,
) {
  const before = copyOf(read)
  /** The form at the last attempt. What that may have saved does not count as someone else's change. */
  let tried = before

  return function merge(form: Form, now: Form): Form {
    const merged = copyOf(form)
    const disputed = new Set<string>()
    for (const field of Object.keys(merged) as (keyof Form)[]) {
      const [mine, theirs, old, own] = [merged, now, before, tried].map((one) => one[field])
      const version = versionOf(mine, theirs, old, own)
      if (version === 'mine') continue
      let settled: Form[typeof field] = theirs!
      if (Array.isArray(mine) && Array.isArray(theirs)) {
        const lists = mergeLists(mine, theirs, [old].flat(), [own].flat())
        merged[field] = lists.merged as Form[typeof field]
        if (!lists.isDisputed) continue
        settled = lists.settled as Form[typeof field]
      } else if (version === 'theirs') {
        merged[field] = theirs!
        continue
      }
      const name = named[field] ?? others
      if (!name) continue
      disputed.add(name)
      before[field] = settled
    }
    tried = copyOf(form)
    if (!disputed.size) return merged
    throw new ExplainedError(
      `Someone else has changed ${[...disputed].join(' and ')} in the meantime. Save again to replace their changes with yours.`,
    )
  }
}

/** Returns a message if a record was active when it was opened, but has been inactivated since. */
export const inactivation = (opened: object | undefined, now: object) =>
  isOn(Reflect.get(opened ?? {}, 'active')) &&
  isOff(Reflect.get(now, 'active')) &&
  'This record has been inactivated in the meantime.'

interface SharedForm<Stored, Form extends object> {
  /** Loads the record when the form opens, and again before it is saved. */
  read(): Promise<Stored>
  /** A different way to load the record again; false if the server offers none. */
  look?: false | (() => Promise<Seen<NoInfer<Stored>>>)
  formOf(stored: NoInfer<Stored>): Form
  /** The names of fields, for the message if two people have changed the same one: "the name". */
  named?: { readonly [Field in keyof Form]?: string }
  /** The common name of all other fields: "other details". */
  others?: string
  /** Returns why the record can no longer be changed. */
  obstacle?: Change<Stored, unknown>['obstacle']
}

/**
 * Keeps what others change while a record is open in a form. Most forms call `open` to load the record. A
 * form that opens with a row from a list passes that as `opened`.
 */
export function sharedForm<Stored extends object, Form extends object>(
  { read, look = read, formOf, named = {}, others = 'some details', obstacle }: SharedForm<Stored, Form>,
  opened?: NoInfer<Stored>,
) {
  let merge: ReturnType<typeof sharedEntries<Form>>
  let before: Stored | undefined

  function show(stored: Stored): Form {
    before = stored
    const form = formOf(stored)
    merge = sharedEntries(form, named, others)
    return form
  }
  if (opened) show(opened)

  return {
    open: async () => show(await read()),
    /** Saves the form. `write` gets the merged form, and the record as it is saved now. */
    change: <Answer>(form: Form, write: (form: Form, now: Stored) => Promise<Answer>) =>
      changeShared({
        held: before!,
        look: look || undefined,
        obstacle: (now) => inactivation(before, now) || obstacle?.(now),
        write: (now) => write(merge(form, formOf(now)), now),
      }),
  }
}
