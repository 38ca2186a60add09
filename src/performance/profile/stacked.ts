import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { useDisplay } from 'vuetify'

const NARROW = 576

/** On the page of the team the lists of a profile stand one below the other; there is no room for that on a phone. */
export function useStacked() {
  const isStacked = useRoute().path === '/team_list'
  const { width } = useDisplay()
  return { isStacked, hasRoom: computed(() => !isStacked || width.value > NARROW) }
}
