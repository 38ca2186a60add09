import type { AxiosResponse } from 'axios'
import { expect, it } from 'vitest'
import { ref } from 'vue'
import { answerRequests } from '../../../test/client'
import { employeeForm } from './employee-form'
import { useEmployeeLists } from './use-employee-lists'

it('offers only TBD positions, even if the response contains other employees', async () => {
  const employees = [1, true, false, null, undefined].map((tbd, id) => ({ id, empno: `E${id}`, tbd }))
  answerRequests(async (config) => {
    const data = config.params?.tbd ? employees : []
    return { data: { data }, status: 200, statusText: '', headers: {}, config } as AxiosResponse
  })
  const { positions } = useEmployeeLists(ref(employeeForm()), { isNew: true })
  await expect.poll(() => positions.rows.map(({ id }) => id)).toEqual([0, 1, 4])
})
