import { expect, test } from 'vitest'
import { createBackend } from './backend'
import { calls } from './calls'
import type { Table } from './engine/table'
import { schema } from './tables'
import { signIn } from './testing'

/** The id of the marked row in every table, so that any id in an address or a query finds one. */
const ID = 7777
const MARK = 'Closed to you'

/** Returns a row that the technician has no access to, with the mark in every field that can hold it. */
function marked({ fields }: Table) {
  const own = [...fields].map(([name, { table, list }]) => {
    const value = table ? ID : /date/.test(name) ? '2026-01-05' : MARK
    return [name, list ? [value] : value]
  })
  return { ...Object.fromEntries(own), id: ID, active: true, entity_id: 2, entity: [2], created_by: 1 }
}

test('no response reveals data of an entity that the user has no access to', async () => {
  const backend = createBackend()
  const tables = schema.all.filter(({ common, name }) => !common && name !== 'users')
  for (const table of tables) backend.insert(table.name, marked(table))
  const call = await signIn('Technician', 'acme', backend)

  const ids = new Set(
    tables.flatMap(({ fields }) => [...fields].flatMap(([name, { table }]) => (table ? name : []))),
  )
  const query = [...ids, 'id'].filter((name) => !/^entity/.test(name)).map((name) => `${name}=${ID}`)
  const revealing: string[] = []
  for (const key of Object.keys(calls)) {
    if (!key.startsWith('GET ')) continue
    const address = key
      .slice(4)
      .replace(/:(\w+)/g, (_, name) => (/entity/.test(String(name)) ? '1' : String(ID)))
    for (const url of [`/tapi/${address}`, `/tapi/${address}?${query.join('&')}`]) {
      const { body } = await call('GET', url)
      if (JSON.stringify(body).includes(MARK)) revealing.push(key)
    }
  }
  expect([...new Set(revealing)]).toEqual([])
}, 60_000)
