import { mkdirSync, rmSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname } from 'node:path'
import type { Keeper } from './store'
import type { Row } from './table'

/** Opens the SQLite file that stores the rows. Loads the library only here, as most tests need no file. */
export function openFile(path: string): Keeper {
  const { Database } = createRequire(import.meta.url)(
    'node-sqlite3-wasm',
  ) as typeof import('node-sqlite3-wasm')
  mkdirSync(dirname(path), { recursive: true })
  // A killed back end leaves its lock behind. A running one would hold the port, so we would not get here.
  rmSync(`${path}.lock`, { recursive: true, force: true })
  const database = new Database(path)
  database.exec(
    'CREATE TABLE IF NOT EXISTS records (tenant TEXT, name TEXT, id INTEGER, content TEXT, PRIMARY KEY (tenant, name, id)) WITHOUT ROWID',
  )
  return {
    load(take) {
      for (const { tenant, name, content } of database.all('SELECT tenant, name, content FROM records')) {
        take(String(tenant), String(name), JSON.parse(String(content)) as Row)
      }
    },
    save(changes) {
      if (changes.length === 0) return
      const put = database.prepare('INSERT OR REPLACE INTO records VALUES (?, ?, ?, ?)')
      const drop = database.prepare('DELETE FROM records WHERE tenant = ? AND name = ? AND id = ?')
      database.exec('BEGIN')
      try {
        for (const { tenant, table, id, row } of changes) {
          if (row) put.run([tenant, table, id, JSON.stringify(row)])
          else drop.run([tenant, table, id])
        }
        database.exec('COMMIT')
      } catch (error) {
        database.exec('ROLLBACK')
        throw error
      } finally {
        put.finalize()
        drop.finalize()
      }
    },
    close: () => database.close(),
  }
}
