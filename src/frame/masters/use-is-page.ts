import { computed } from 'vue'
import { useRoute } from 'vue-router'

/**
 * Whether a form is shown as a page. The path decides: on its own add route, the form is a page. Anywhere
 * else, it is in the dialog of another form.
 */
export function useIsPage(addRoute: string) {
  const route = useRoute()
  return computed(() => route.path === addRoute)
}
