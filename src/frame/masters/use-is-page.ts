import { computed } from 'vue'
import { useRoute } from 'vue-router'

/**
 * Whether a form that serves in two places is a page. It takes no property for that: on its own add route it is one,
 * under any other path it sits in another form's dialog.
 */
export function useIsPage(addRoute: string) {
  const route = useRoute()
  return computed(() => route.path === addRoute)
}
