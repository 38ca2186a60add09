import { reactive } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { useListedRows } from '@/kit/lists/listed-rows'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { isBlank, type Id } from '@/kit/values/ids'
import { fullName } from '@/frame/people/user-name'
import { hasBranch } from '../walkin'

type Group = 'branch_id' | 'designation_id'
type Seller = { id: Id; name: string; last_name?: string | null } & Partial<Record<Group, Id | null>>

/** Sorts people by the ids of their groups. Those without a group come last. */
const inGroups = (people: readonly Seller[], group: Group) =>
  people.toSorted((a, b) => {
    const [first, second] = [a[group], b[group]]
    if (isBlank(first) || isBlank(second)) return Number(isBlank(first)) - Number(isBlank(second))
    return Number(first) - Number(second)
  })

/** Loads the people whose department or designation is marked for sales. */
function useSellers(master: string, address: string, key: string, group: Group, scope: object = {}) {
  const { show, ...listed } = useListedRows<Seller>(address, (seller) => ({
    ...seller,
    name: fullName(seller),
  }))
  const entity_id = session.text('ENTITY_ID')

  async function ask() {
    const all = await rowsOrNone<{ id: Id; sales: unknown }>(
      $tenant.get(path`${master}?active=true&entity_id=${entity_id}`),
    )
    const ids = all.flatMap(({ id, sales }) => (Number(sales) ? id : []))
    const params = { [key]: ids.length ? ids : `no_${key}`, ...scope, entity_id }
    return { data: { data: inGroups(await rowsOrNone<Seller>($tenant.get(address, { params })), group) } }
  }
  function readAgain() {
    listed.rows.value = []
    return show(ask())
  }
  void readAgain()
  return reactive({ ...listed, readAgain })
}

export function useSalesmen() {
  const branch = session.text('BRANCH_ID')
  const branch_id = hasBranch(branch) ? branch : 'no_branch_id'
  return useSellers('department', 'employees_filter_by_dpt_id', 'department_id', 'branch_id', { branch_id })
}

export const useManagers = () =>
  useSellers('designation', 'employees_filter_by_desi_id', 'designation_id', 'designation_id')
