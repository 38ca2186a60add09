import { $api } from '@/frame/requests/http'
import { fingerprint } from '@/kit/forms/unsaved'
import { sharedForm } from '@/kit/requests/shared-record'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import {
  answersOf,
  attributeRows,
  storedAttribute,
  type Answers,
  type Attribute,
  type AttributeGroup,
} from './attributes'
import { readLift, type Lift } from './lift'
import { scopeFields, spareEntries, spareRows, type ScopeOfWork } from './spares'

/** Fields that are named in the message if someone else has changed them too. */
const NAMED = {
  policy_id: 'the policy type',
  customer_grade_id: 'the customer rating',
  ref_no: 'the reference number',
}

/** Returns the scope of work of a lift, with the spares of all groups in one list. */
const workIn = ({ groups, unlisted, ...scope }: ScopeOfWork) => ({
  ...scopeFields(scope),
  spares: spareEntries([...groups.flatMap(({ spare_set }) => spare_set), ...unlisted]),
})
type Work = ReturnType<typeof workIn>

const storedWork = ({ scope_of_work, spare_set }: Lift): Work => ({
  ...scopeFields(scope_of_work),
  spares: spareEntries(spare_set ?? []),
})

/**
 * Saves the scope of work and job history of a lift, and keeps what others have changed since it was loaded.
 */
export function workWriter(stored: Lift | undefined) {
  /** Loads the lift again. A null list counts as missing, because an empty one could remove work. */
  async function read(): Promise<Lift> {
    const { spare_set, job_history_set, ...lift } = await readLift(stored!.id)
    return { ...lift, spare_set: spare_set ?? undefined, job_history_set: job_history_set ?? undefined }
  }
  const attributes = (stored?.job_history_set ?? []).map(storedAttribute)
  const named = Object.fromEntries(attributes.map(({ id, name }) => [id, `"${name}"`]))
  const shared = stored && {
    work: sharedForm({ read, formOf: storedWork, named: NAMED }, stored),
    answers: sharedForm(
      {
        read,
        formOf: ({ job_history_set }) => answersOf((job_history_set ?? []).map(storedAttribute)),
        named,
      },
      stored,
    ),
  }

  /** The attributes that the server has sent or received. Others are only sent once they are filled in. */
  const known = new Set(attributes.map(({ id }) => String(id)))
  /** Whether the lift may already have answers, which the next ones have to replace. */
  let mayHaveAnswers = Boolean(stored)

  return {
    /** Saves the scope of work with all spares. `isWhole` says that the whole lift is being saved. */
    async writeScope(scope: ScopeOfWork, lift_id: Id, cust_code: string | null, isWhole: boolean) {
      const send = ({ spares, ...work }: Work) =>
        $api.post('mutliple_insert_lift_spare', {
          scope_of_work: { ...work, lift_id },
          lift_spare_parts: spareRows(spares, lift_id, cust_code),
          // Otherwise, the server adds these rows to the previous ones.
          delete_flag: 'true',
        })
      const own = workIn(scope)
      if (!shared) return send(own)
      const isUnchanged = fingerprint(own) === fingerprint(storedWork(stored!))
      return shared.work.change(own, async (merged, { scope_of_work: now, spare_set }) => {
        // There may be spares although the server sends null. Saving the whole lift must not remove them.
        if (isWhole && spare_set === null && isUnchanged) return
        // A different policy brings its own spares, which replace the previous ones.
        await send(sameId(merged.policy_id, now?.policy_id) ? merged : { ...merged, spares: own.spares })
      })
    },

    /** Saves all answers of a lift. */
    async writeHistory(groups: readonly AttributeGroup[], lift_id: Id) {
      const shown = groups.flatMap((group) => group.attributes)
      const sentWith = (answers: Answers) => (attribute: Attribute) =>
        !stored || known.has(String(attribute.id)) || !isBlank(answers[attribute.id])
      if (!shown.some(sentWith(answersOf(shown)))) return
      // All answers are saved at once, including those of groups that are no longer in use.
      const unlisted = attributes.filter(({ id }) => !shown.some((one) => sameId(one.id, id)))
      const own = answersOf([...shown, ...unlisted])
      const send = async (answers: Answers) => {
        const sent = [...shown, ...unlisted].filter(sentWith(answers))
        const lift_job_history = attributeRows([{ attributes: sent }], lift_id, answers)
        // With `lift_id`, the server replaces the previous answers. Otherwise, it adds these to them.
        const replaces = mayHaveAnswers && { lift_id }
        mayHaveAnswers = true
        await $api.post('mutliple_insert_lift_job_history', { lift_job_history, ...replaces })
        for (const { id } of sent) known.add(String(id))
      }
      await (shared ? shared.answers.change(own, send) : send(own))
    },
  }
}
