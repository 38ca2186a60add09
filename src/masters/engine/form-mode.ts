import { computed } from 'vue'
import { useRoute } from 'vue-router'

/**
 * A form that serves in two places takes no property for it: on its own add route it is a page, under any
 * other path it sits in another form's dialog.
 */
export function formMode(addRoute: string) {
  const route = useRoute()
  return computed(() => (route.path === addRoute ? 'page' : 'dialog'))
}
