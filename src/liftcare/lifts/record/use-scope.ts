import { reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { useActiveRecords } from '@/frame/requests/record-list'
import { neededRead, type NeededRead } from '@/kit/requests/needed-read'
import { latestOnly } from '@/kit/requests/latest-only'
import { ExplainedError } from '@/kit/requests/save-failure'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { LiftFields } from './lift'
import {
  pickedSpare,
  readPolicySpares,
  readSpareGroups,
  changesByHand,
  spareGroups,
  unlistedSpares,
  withChanges,
  type ScopeOfWork,
  type Spare,
  type SpareChanges,
  type SpareGroup,
} from './spares'

export type LiftScopeState = ReturnType<typeof useScope>

/**
 * Holds the scope of work and spares of a lift. Choosing a different policy replaces the spares. A different
 * drive type or category does so as well, but keeps what was added or removed by hand.
 */
export function useScope(form: Readonly<Ref<LiftFields>>, begun: ScopeOfWork) {
  const scope = ref(begun)
  const { policy_id } = begun
  const policies = useActiveRecords<{ id: Id; ptype: string }>('get_defined_policies')

  const asked = () => ({
    policy_id: scope.value.policy_id,
    drive_type_id: form.value.drive_type_id,
    lift_category_id: form.value.lift_category_id,
  })
  const isChosen = () => !Object.values(asked()).some(isBlank)
  /** The spares that the chosen policy includes, if they have been loaded. */
  let included: Spare[] | undefined
  const reading = shallowRef<NeededRead>()
  const latest = latestOnly()

  /**
   * The choice to which the shown spares belong, and what was changed by hand since its policy was chosen.
   */
  let shownFor = asked()
  let byHand: SpareChanges | undefined
  /** Whether the lift has had spares. Otherwise, they were never entered, which is no change by hand. */
  let hadSpares = begun.unlisted.length > 0 || begun.groups.some(({ spare_set }) => spare_set.length > 0)

  async function read() {
    const wanted = asked()
    const hasPolicy = sameId(wanted.policy_id, shownFor.policy_id) && !scope.value.isUnknown
    const [spares, before] = await Promise.all([
      readPolicySpares(wanted),
      hasPolicy ? readPolicySpares(shownFor) : undefined,
    ])
    return { wanted, spares, before, groups: await readSpareGroups(spares) }
  }

  /** Returns the new spares. */
  function spares({ spares: included, before }: Awaited<ReturnType<typeof read>>) {
    const { groups, unlisted } = scope.value
    const own = [...groups.flatMap(({ spare_set }) => spare_set), ...unlisted]
    byHand = before && hadSpares ? changesByHand(own, before, byHand) : undefined
    hadSpares = true
    return byHand ? withChanges(included, byHand) : included
  }

  function getSpares() {
    included = reading.value = undefined
    latest.drop()
    if (!isChosen()) return
    reading.value = neededRead(async () => {
      const answer = await latest(read())
      if (!answer) return
      included = answer.spares
      const own = spares(answer)
      shownFor = answer.wanted
      const groups = spareGroups(answer.groups, own)
      const unlisted = unlistedSpares(answer.groups, byHand?.added ?? [])
      Object.assign(scope.value, { groups, unlisted, isUnknown: false })
    })
  }
  watch(() => Object.values(asked()).join(), getSpares)

  return reactive({
    scope,
    policies,
    /** Whether a policy type, a drive type and a lift category are chosen. The spares depend on all three. */
    isChosen,
    /** The loading of the spares for the latest choice. */
    reading,

    /** Throws if the spares for the chosen policy have not been loaded. */
    checkRead() {
      if (reading.value && reading.value.state !== 'done')
        throw new ExplainedError('The spares of this policy have not been loaded yet.')
      if (scope.value.isUnknown && !sameId(scope.value.policy_id, policy_id))
        throw new ExplainedError(
          'To change the policy type, choose a drive type and a lift category as well.',
        )
    },

    async assignValues(group: SpareGroup, parts: { id: Id; spare_parts_name: string }[]) {
      included ??= await readPolicySpares(asked())
      const policy = policies.rows.find(({ id }) => sameId(id, scope.value.policy_id))
      group.spare_set.push(...parts.map((part) => pickedSpare(part, group, policy, included!)))
    },
  })
}
