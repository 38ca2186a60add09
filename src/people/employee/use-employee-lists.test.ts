/*
 * Feeds stubbed responses to the employee form's pick lists and checks which TBD positions remain
 * on offer.
 */
import type { AxiosResponse } from 'axios'
import { expect, it } from 'vitest'
import { ref } from 'vue'
import { asList } from '@/kit/lists/listed-rows'
import { answerRequests } from '../../../test/client'
import { employeeForm } from './employee-form'
import { useEmployeeLists } from './use-employee-lists'

it('offers only TBD positions that no one fills, even if the response contains other employees', async () => {
  const employees = [1, true, false, null, undefined, true].map((tbd, id) => ({ id, empno: `E${id}`, tbd }))
  answerRequests(async (config) => {
    // Only the request for positions sends `tbd`, so the other lists stay empty.
    const data = config.params?.tbd ? employees : []
    return { data: { data }, status: 200, statusText: '', headers: {}, config } as AxiosResponse
  })
  // The string '5' must match the numeric id 5, which removes the last position.
  const people = asList([{ id: 9, name: 'Uma', reporting_to: 1, tbd_id: '5' }])
  const { positions } = useEmployeeLists(ref(employeeForm()), { isNew: true, people })
  // Ids 2 and 3 are switched off; 4 stays because an undefined `tbd` counts as open.
  await expect.poll(() => positions.rows.map(({ id }) => id)).toEqual([0, 1, 4])
})
