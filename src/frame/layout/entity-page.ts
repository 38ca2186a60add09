import { nextTick } from 'vue'
import type { RouteLocationNormalized, Router } from 'vue-router'
import { dropChanges, reloadPage } from '@/kit/forms/leaving'

/**
 * Reloads the page after the user has switched to another entity. If its address names a record, the list
 * opens instead: the record belongs to the previous entity, and saving it would move it to the new one. The
 * dialog has to be closed before the page changes.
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

/** Returns the list for a page: the one at the start of its path, or else one with the same screen code. */
function listOfPage({ path, meta, matched }: RouteLocationNormalized): string {
  const lists = (matched[0]?.children ?? []).filter(
    (screen) => screen.meta?.page_type === 'landing' && !screen.path.includes(':'),
  )
  const list =
    lists.find((screen) => screen.path === path || screen.path === `/${path.split('/')[1]}`) ??
    lists.find((screen) => screen.meta!.page_code === meta.page_code)
  return list?.path ?? '/'
}
