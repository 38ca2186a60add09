import { reactive } from 'vue'
import { useListedRows, type ListedRows } from '@/kit/lists/listed-rows'
import { listOf } from '@/kit/requests/list-of'
import { $api } from './http'

/** A list with a few columns of a table, for example for a filter. */
export interface Lookup {
  table: string
  columns: readonly string[]
  /** Conditions for the records, besides being active. */
  where?: Record<string, unknown>
  /** The column that names the options. Records without a name are left out. */
  named?: string
  /** Returns the records to offer as options. Default: all of them. */
  offered?: (rows: object[]) => Promise<object[]>
}

function ask(lookups: Record<string, Lookup>) {
  const tbl_params = Object.entries(lookups).map(([final_variable, { table, columns, where }]) => ({
    table_name: table,
    if_exist_where: 'true',
    where_condition: { active: true, ...where },
    select_condition: columns,
    final_variable,
  }))
  return $api.post('/to_get_all_mstr_custom_route', { tbl_params }, { savesNothing: true })
}

/** Loads a single list. */
export const readLookup = async <Row>(name: string, lookup: Lookup) =>
  listOf<Row>({ data: (await ask({ [name]: lookup })).data.data }, name)

/**
 * Several pick lists that a single request loads, once `read` is called. Reloading one of them reloads all.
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
        answer.then(async ({ data }) => {
          const rows = listOf<object>({ data: data.data }, name).filter(isNamed)
          return { data: { data: (await lookups[name]!.offered?.(rows)) ?? rows } }
        }),
      )
    await Promise.all(listed.map(show))
  }

  const lists: Record<string, ListedRows<object>> = Object.fromEntries(
    listed.map(({ name, isNamed: _, show: __, ...list }) => [name, reactive({ ...list, readAgain: read })]),
  )
  return { lists, read }
}
