import { reactive } from 'vue'
import { useListedRows, type ListedRows } from '@/kit/lists/listed-rows'
import { listOf } from '@/kit/requests/list-of'
import { $api } from './http'

/** A list of a few columns, such as a filter menu offers: one of those that the back end serves by name. */
export interface Lookup {
  table: string
  columns: readonly string[]
  /** What its records hold besides being active. */
  where?: Record<string, unknown>
  /** The column by which its records are chosen; those where it is blank are left out. */
  named?: string
}

const ask = (lookups: Record<string, Lookup>) =>
  $api.post('/to_get_all_mstr_custom_route', {
    tbl_params: Object.entries(lookups).map(([final_variable, { table, columns, where }]) => ({
      table_name: table,
      if_exist_where: 'true',
      where_condition: { active: true, ...where },
      select_condition: columns,
      final_variable,
    })),
  })

/** One such list, for a record that is looked up in it. */
export const readLookup = async <Row>(name: string, lookup: Lookup) =>
  listOf<Row>({ data: (await ask({ [name]: lookup })).data.data }, name)

/**
 * Several pick lists that are read in one request, under the names by which the answer returns them. `read` begins; each
 * list that could not be read has all of them read again.
 */
export function useLookups(lookups: Record<string, Lookup>) {
  const listed = Object.entries(lookups).map(([name, { named }]) => ({
    name,
    isNamed: (row: object) => !named || String(Reflect.get(row, named) ?? '').trim() !== '',
    ...useListedRows<object>(`List ${name}`),
  }))

  async function read() {
    if (listed.length === 0) return
    const answer = ask(lookups)
    const show = ({ name, isNamed, show }: (typeof listed)[number]) =>
      show(
        answer.then(({ data }) => ({
          data: { data: listOf<object>({ data: data.data }, name).filter(isNamed) },
        })),
      )
    await Promise.all(listed.map(show))
  }

  const lists: Record<string, ListedRows<object>> = Object.fromEntries(
    listed.map(({ name, isNamed: _, show: __, ...list }) => [name, reactive({ ...list, readAgain: read })]),
  )
  return { lists, read }
}
