import { $api } from '@/frame/requests/http'
import { sharedForm } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { answersOf, attributeRows, storedAttribute, type Answers, type AttributeGroup } from './attributes'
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
  const read = () => readLift(stored!.id)
  const attributes = (stored?.job_history_set ?? []).map(storedAttribute)
  const named = Object.fromEntries(attributes.map(({ id, name }) => [id, `"${name}"`]))
  const shared = stored && {
    work: sharedForm({ read, formOf: storedWork, named: NAMED }, stored),
    answers: sharedForm(
      { read, formOf: ({ job_history_set = [] }) => answersOf(job_history_set.map(storedAttribute)), named },
      stored,
    ),
  }

  return {
    /** Saves the scope of work with all spares. `more` is added to the request. */
    async writeScope(
      scope: ScopeOfWork,
      lift_id: Id,
      cust_code: string | null,
      more?: { delete_flag: 'true' },
    ) {
      const send = ({ spares, ...work }: Work) =>
        $api.post('mutliple_insert_lift_spare', {
          scope_of_work: { ...work, lift_id },
          lift_spare_parts: spareRows(spares, lift_id, cust_code),
          ...more,
        })
      const own = workIn(scope)
      if (!shared) return send(own)
      return shared.work.change(own, (merged, { scope_of_work: now }) =>
        // A different policy brings its own spares, which replace the previous ones.
        send(sameId(merged.policy_id, now?.policy_id) ? merged : { ...merged, spares: own.spares }),
      )
    },

    /** Saves all answers of a lift. `owner` is added to the request. */
    async writeHistory(groups: readonly AttributeGroup[], lift_id: Id, owner = {}) {
      const shown = groups.flatMap((group) => group.attributes)
      if (!shown.length) return
      // All answers are saved at once, including those of groups that are no longer in use.
      const unlisted = attributes.filter(({ id }) => !shown.some((one) => sameId(one.id, id)))
      const own = answersOf([...shown, ...unlisted])
      const send = (answers: Answers) =>
        $api.post('mutliple_insert_lift_job_history', {
          lift_job_history: attributeRows([...groups, { attributes: unlisted }], lift_id, answers),
          ...owner,
        })
      await (shared ? shared.answers.change(own, send) : send(own))
    },
  }
}
