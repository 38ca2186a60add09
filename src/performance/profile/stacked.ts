import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { useDisplay } from 'vuetify'

const NARROW = 576

/** Returns whether the lists of a profile are stacked, as on the team page, and whether they fit. */
export function useStacked() {
  const isStacked = useRoute().path === '/team_list'
  const { width } = useDisplay()
  return { isStacked, hasRoom: computed(() => !isStacked || width.value > NARROW) }
}
