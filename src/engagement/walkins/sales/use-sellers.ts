/*
 * Provides the lists of people to choose from as salesmen or managers of a sales line.
 * `readMarked` first loads the departments or designations, then the people in those marked for
 * sales, sorted by group. `useSellers` wraps such a reader in a reactive list that loads at once
 * and again on `readAgain`. The reader also reports whether anything is marked and how the people
 * are grouped, which decides the hint and the group names.
 */
import { computed, reactive, ref } from 'vue'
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
    // If only the first is blank, 1 - 0 = 1 puts it after the second. Two blank ones give 0 and
    // keep their order.
    if (isBlank(first) || isBlank(second)) return Number(isBlank(first)) - Number(isBlank(second))
    return Number(first) - Number(second)
  })

interface Sellers {
  people: Seller[]
  /** Whether any department or designation is marked for sales. */
  isMarked: boolean
  group: Group
}

/** Loads the people whose department or designation is marked for sales. */
async function readMarked(
  master: string,
  address: string,
  key: string,
  group: Group,
  scope: object = {},
): Promise<Sellers> {
  const entity_id = session.text('ENTITY_ID')
  const all = await rowsOrNone<{ id: Id; sales: unknown }>(
    $tenant.get(path`${master}?active=true&entity_id=${entity_id}`),
  )
  // `sales` may be a number, a numeric string or a boolean. 0, '0' and null leave the id out.
  const ids = all.flatMap(({ id, sales }) => (Number(sales) ? id : []))
  // With no marked ids, a word such as `no_department_id` is sent instead of an empty list. People
  // may still be returned then, so `isMarked` is kept separately.
  const params = { [key]: ids.length ? ids : `no_${key}`, ...scope, entity_id }
  const people = inGroups(await rowsOrNone<Seller>($tenant.get(address, { params })), group)
  return { people, isMarked: ids.length > 0, group }
}

function readSalesmen() {
  const branch = session.text('BRANCH_ID')
  const branch_id = hasBranch(branch) ? branch : 'no_branch_id'
  return readMarked('department', 'employees_filter_by_dpt_id', 'department_id', 'branch_id', { branch_id })
}

/** Loads the managers. No screen can mark a designation for sales, so the salesmen often take their place. */
async function readManagers() {
  const managers = await readMarked(
    'designation',
    'employees_filter_by_desi_id',
    'designation_id',
    'designation_id',
  )
  // The result keeps the group of the salesmen, so the list is then grouped by branch instead of
  // designation.
  return managers.isMarked ? managers : readSalesmen()
}

function useSellers(name: string, read: () => Promise<Sellers>) {
  const { show, ...listed } = useListedRows<Seller>(name, (seller) => ({ ...seller, name: fullName(seller) }))
  // Undefined until the first answer. `waitsFor` compares with false for that reason, so no hint
  // appears while loading.
  const found = ref<Omit<Sellers, 'people'>>()

  async function ask() {
    const { people, ...about } = await read()
    found.value = about
    return { data: { data: people } }
  }
  function readAgain() {
    // Empties the list first, so that people from the previous answer are not offered during the
    // new request.
    listed.rows.value = []
    return show(ask())
  }
  void readAgain()
  return reactive({
    ...listed,
    waitsFor: computed(() =>
      found.value?.isMarked === false && !listed.rows.value.length
        ? 'No department is marked under "Sales departments"'
        : undefined,
    ),
    /** The field with the name of a person's group. */
    groupBy: computed(() => (found.value?.group === 'designation_id' ? 'designation_name' : 'branch_name')),
    readAgain,
  })
}

export const useSalesmen = () => useSellers('Salesmen', readSalesmen)
export const useManagers = () => useSellers('Managers', readManagers)
