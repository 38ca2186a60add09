import { ref, type Ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { foundOrNone } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'

/** Returns the employee number for a record's id: "E007" for 7. */
export const employeeNumber = (id: number) => `E${String(id).padStart(3, '0')}`

/** Checks whether another employee of the entity has this number. */
export async function isNumberTaken(empno: string, own?: Id): Promise<boolean> {
  const asked = $tenant.get(path`validate_empno/${empno.trim()}/${session.text('ENTITY_ID')}`)
  return (await foundOrNone(asked.then(listOf<{ id: Id }>))).some(({ id }) => !sameId(id, own))
}

/**
 * Proposes a number for a new employee from the highest id so far. The id the employee gets may be higher.
 */
export function useProposedNumber(form: Ref<{ empno: string }>, isNew: boolean) {
  const expectedId = ref<number | null>(null)
  const isProposed = () => expectedId.value !== null && form.value.empno === employeeNumber(expectedId.value)

  async function propose() {
    const mayReplace = isProposed()
    const params = { entity: session.text('ENTITY_ID') }
    const [latest] = await rowsOrNone<{ id: Id }>($tenant.get('get_max_empno', { params }))
    expectedId.value = (Number(latest?.id) || 0) + 1
    if (mayReplace || !form.value.empno) form.value.empno = employeeNumber(expectedId.value)
  }
  if (isNew) propose().catch((error) => logFailure('Highest employee id', error))

  /**
   * Checks that no one else has the number. If a proposed number is taken, it is replaced by the next one.
   */
  async function isFree(own?: Id) {
    if (!(await isNumberTaken(form.value.empno, own))) return true
    if (!isProposed()) return false
    await propose()
    return !(await isNumberTaken(form.value.empno, own))
  }

  return { expectedId, isProposed, isFree }
}
