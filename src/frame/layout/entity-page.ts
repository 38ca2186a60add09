import type { RouteLocationNormalized, Router } from 'vue-router'
import { dropChanges, reloadPage } from '@/kit/forms/leaving'

/**
 * Loads the open page for the entity that the session has now. A page of one record gives way to its list: the record
 * belongs to the entity that was left, and saved there it would move to the new one.
 */
export function loadForEntity({ currentRoute }: Router) {
  const { params, query } = currentRoute.value
  if (!Object.keys({ ...params, ...query }).length) return reloadPage()
  dropChanges()
  location.replace(listOfPage(currentRoute.value))
}

/** The list whose address the one of the page goes on from, or else the first one with the same screen code. */
export function listOfPage({ path, meta, matched }: RouteLocationNormalized): string {
  const lists = (matched[0]?.children ?? []).filter(
    (screen) => screen.meta?.page_type === 'landing' && !screen.path.includes(':'),
  )
  const list =
    lists.find((screen) => screen.path === path || screen.path === `/${path.split('/')[1]}`) ??
    lists.find((screen) => screen.meta!.page_code === meta.page_code)
  return list?.path ?? '/'
}
