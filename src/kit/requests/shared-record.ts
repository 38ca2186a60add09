import { fingerprint } from '../forms/unsaved'
import { copyOf } from '../values/copy-of'
import { sameId, type Id } from '../values/ids'
import { logFailure } from './log'
import { mergeLists } from './merge-lists'
import { FinalError, ExplainedError } from './save-failure'

interface Change<Stored, Answer> {
  /** The record as the screen holds it. */
  held: Stored
  /** Looks at it once more, by a call that the service has promised; left out where there is none. */
  look?(): Promise<Seen<Stored>>
  /** Why it can be changed no longer: "This ticket has been closed by somebody else meanwhile." */
  obstacle?(now: Stored): string | false | null | undefined
  /** Writes, adding to what stands there now. */
  write(now: Stored): Promise<Answer>
}

/** What another look shows of a record: it can know less of it than its page does. */
type Seen<Stored> = Partial<Stored> | null | undefined

/** Changes a record that somebody else may have changed since it was shown: a look just before the write tells. */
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
 * No write waits for a second look. Only what it shows counts: a look that fails, finds nothing or lacks a member says
 * nothing of that. It ends the write by a `FinalError` of its own alone, as `stillListed` does.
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
 * For `look`: the record in the list that held it when the screen opened. The list has to be whole and asked the same
 * question; only then is a record that has gone from it one that somebody else has dealt with, as `gone` says.
 */
export async function stillListed<Row extends { id: Id }>(
  read: () => Promise<readonly Row[]>,
  { id }: { id: Id },
  gone: string,
): Promise<Row> {
  const row = (await read()).find((one) => sameId(one.id, id))
  if (!row) throw new FinalError(gone)
  return row
}

/**
 * Lays the entries of a form over what stands there now. What its user has left as it was `read` stays as others have
 * made it, and both have their lines in a list. Where both have changed one of the `named` fields, or the same line in it,
 * the user is told so once; saved again, the form's entry takes the place of the other. So it is with all further fields
 * where they have a name together, as `others`; without it the later entry counts. All three are forms, made in the same way.
 */
export function sharedEntries<Form extends object>(
  read: Form,
  named: { readonly [Field in keyof Form]?: string },
  others?: string,
) {
  const before = copyOf(read)
  /** What an earlier try has perhaps stored is nobody else's. */
  let tried = before

  return function merge(form: Form, now: Form): Form {
    const merged = copyOf(form)
    const disputed = new Set<string>()
    for (const field of Object.keys(merged) as (keyof Form)[]) {
      const [mine, theirs, old, own] = [merged, now, before, tried].map((one) => one[field])
      if ([old, own, mine].some((known) => fingerprint(known) === fingerprint(theirs))) continue
      let settled: Form[typeof field] = theirs!
      if (Array.isArray(mine) && Array.isArray(theirs)) {
        const lists = mergeLists(mine, theirs, [old].flat(), [own].flat())
        merged[field] = lists.merged as Form[typeof field]
        if (!lists.isDisputed) continue
        settled = lists.settled as Form[typeof field]
      } else if (fingerprint(mine) === fingerprint(old)) {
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

/** Why a record that was in use when it was opened can be changed no longer, if somebody has inactivated it. */
export const inactivation = (opened: object | undefined, now: object) =>
  Reflect.get(opened ?? {}, 'active') === true &&
  Reflect.get(now, 'active') === false &&
  'This record has been inactivated in the meantime.'

interface SharedForm<Stored, Form extends object> {
  /** Reads the record when its form opens, and looks at it again before it is written. */
  read(): Promise<Stored>
  /** Another way to look again; false where the service has promised none. */
  look?: false | (() => Promise<Seen<NoInfer<Stored>>>)
  formOf(stored: NoInfer<Stored>): Form
  /** What its fields are called when two people have changed the same: "the name". */
  named?: { readonly [Field in keyof Form]?: string }
  /** What all further fields are called together: "other details". */
  others?: string
  /** Why the record can be changed no longer. */
  obstacle?: Change<Stored, unknown>['obstacle']
}

/**
 * A stored record in a form, from its reading to its writing: what others change while the form is open stays. A form that
 * opens with a row of a list hands it over as `opened`; all others `open` it.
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
    /** Hands over what is to be written, and the record as it stands now. */
    change: <Answer>(form: Form, write: (form: Form, now: Stored) => Promise<Answer>) =>
      changeShared({
        held: before!,
        look: look || undefined,
        obstacle: (now) => inactivation(before, now) || obstacle?.(now),
        write: (now) => write(merge(form, formOf(now)), now),
      }),
  }
}
