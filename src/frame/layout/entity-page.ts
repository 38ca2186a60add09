import { nextTick } from 'vue'
import type { RouteLocationNormalized, Router } from 'vue-router'
import { dropChanges, reloadPage } from '@/kit/forms/leaving'

/**
 * Loads the open page for the entity that the session has now. A page of one record gives way to its list, in the browser's
 * history too: the record belongs to the entity that was left, and saved here it would move to the new one. What lies over
 * the page has to be closed before that.
 */
export async function loadForEntity(router: Router, closeDialog: () => void) {
  const page = router.currentRoute.value
  if (Object.keys({ ...page.params, ...page.query }).length) {
    dropChanges()
    closeDialog()
    await nextTick()
    await router.replace(listOfPage(page))
  }
  reloadPage()
}

/** The list whose address the one of the page goes on from, or else the first one with the same screen code. */
function listOfPage({ path, meta, matched }: RouteLocationNormalized): string {
  const lists = (matched[0]?.children ?? []).filter(
    (screen) => screen.meta?.page_type === 'landing' && !screen.path.includes(':'),
  )
  const list =
    lists.find((screen) => screen.path === path || screen.path === `/${path.split('/')[1]}`) ??
    lists.find((screen) => screen.meta!.page_code === meta.page_code)
  return list?.path ?? '/'
}
