import type { ListAnswer } from './listed-rows'
import { pageOf, type ListQuery } from './record-rows'
import { sameValues } from '../values/ids'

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
