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
  spareGroups,
  type ScopeOfWork,
  type Spare,
  type SpareGroup,
} from './spares'

export type LiftScopeState = ReturnType<typeof useScope>

/**
 * Holds the scope of work and spares of a lift. Choosing a different policy, drive type or category replaces
 * the spares.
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

  async function read() {
    const spares = await readPolicySpares(asked())
    return { spares, groups: await readSpareGroups(spares) }
  }

  function getSpares() {
    included = reading.value = undefined
    latest.drop()
    if (!isChosen()) return
    reading.value = neededRead(async () => {
      const answer = await latest(read())
      if (!answer) return
      included = answer.spares
      const groups = spareGroups(answer.groups, answer.spares)
      Object.assign(scope.value, { groups, unlisted: [], isUnknown: false })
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
