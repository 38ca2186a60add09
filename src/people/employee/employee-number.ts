import { ref, type Ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { foundOrNone } from '@/kit/requests/refusals'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'

/** The employee number that goes with a record's id: 7 gives "E007". */
export const employeeNumber = (id: number) => `E${String(id).padStart(3, '0')}`

/** Whether another employee of the entity has this number. */
export async function isNumberTaken(empno: string, own?: Id): Promise<boolean> {
  const asked = $tenant.get(path`validate_empno/${empno.trim()}/${session.text('ENTITY_ID')}`)
  return (await foundOrNone(asked.then(listOf<{ id: Id }>))).some(({ id }) => !sameId(id, own))
}

/** Proposes the number of a new employee, which follows from the highest id; the real id may turn out to be a later one. */
export function useProposedNumber(form: Ref<{ empno: string }>, isNew: boolean) {
  const expectedId = ref<number | null>(null)
  const isProposed = () => expectedId.value !== null && form.value.empno === employeeNumber(expectedId.value)

  async function propose() {
    const mayReplace = isProposed()
    const { data } = await $tenant.get('get_max_empno', { params: { entity: session.text('ENTITY_ID') } })
    expectedId.value = (Number(data.data[0]?.id) || 0) + 1
    if (mayReplace || !form.value.empno) form.value.empno = employeeNumber(expectedId.value)
  }
  if (isNew) propose().catch((error) => logFailure('Highest employee id', error))

  /** Whether nobody else has the number. One that was only proposed makes room for the next. */
  async function isFree(own?: Id) {
    if (!(await isNumberTaken(form.value.empno, own))) return true
    if (!isProposed()) return false
    await propose()
    return !(await isNumberTaken(form.value.empno, own))
  }

  return { expectedId, isProposed, isFree }
}
