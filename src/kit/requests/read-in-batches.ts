import type { ListAnswer } from '../lists/listed-rows'
import { pageOf, type ListQuery } from '../lists/record-rows'
import { isBlank, sameValues, type Id } from '../values/ids'
import { fitsOneAddress, inBatches } from './batches'
import { isNotFound } from './rejections'
import { sendAll } from './send-all'

/**
 * Loads data about all these ids, in one request if its address can hold them. Throws if a request fails. If some
 * of several requests succeed, a 404 only means that there is nothing about the ids of that batch.
 */
export async function readInBatches<Asked, Answer>(
  ids: readonly Asked[],
  ask: (ids: readonly Asked[]) => Promise<Answer>,
): Promise<Answer[]> {
  if (fitsOneAddress(ids)) return [await ask(ids)]
  const { done, failed } = await sendAll(inBatches(ids), (portion) => ask(portion))
  const failure = failed.find(({ error }) => !done.length || !isNotFound(error))
  if (failure) throw failure.error
  return done.map(({ answer }) => answer)
}

/**
 * Returns the rows of several responses as one list, sorted by id and without duplicates. A single response
 * stays as it is.
 */
export function joinedById<Row extends object>(answers: readonly Row[][], member = 'id'): Row[] {
  if (answers.length === 1) return answers[0]!
  const idOf = (row: Row) => Reflect.get(row, member) as Id | null | undefined
  const rows = answers.flat()
  const known = new Map(rows.map((row, place) => [isBlank(idOf(row)) ? place : String(idOf(row)), row]))
  return [...known.values()].sort((one, other) => Number(idOf(one)) - Number(idOf(other)))
}

type Page = Pick<ListQuery, 'page' | 'size'>

/**
 * Returns a function that loads a page of a list whose rows can only be loaded all at once. `asked` is what
 * they depend on. They are kept for other pages, but page 1 loads them again, because every search opens it.
 */
export function pagesOfWhole<Row extends object>() {
  let kept: { asked: string; page: Page; rows: Promise<readonly Row[]> } | undefined

  return async (page: Page, asked: unknown, readAll: () => Promise<readonly Row[]>) => {
    const key = JSON.stringify(asked)
    const isTurned = page.page > 1 && kept?.asked === key && !sameValues(kept.page, page, 'page', 'size')
    const rows = isTurned ? kept!.rows : readAll()
    kept = { asked: key, page, rows }
    rows.catch(() => (kept = undefined))
    const all = await rows
    return { data: { data: pageOf(all, page), count: all.length } } satisfies ListAnswer<Row>
  }
}
