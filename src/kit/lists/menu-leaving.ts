import { ref, watch, type Ref } from 'vue'
import type { VMenu } from 'vuetify/components'

/**
 * Calls `leave` when the user clicks beside an open menu, before the click does anything else: it may open
 * another tab, whose list uses the same menu. Returns whether the menu has to stay open, because the click
 * only closes a pick list or a calendar inside it.
 */
export function useMenuLeaving(menu: Readonly<Ref<VMenu | null>>, open: Ref<boolean>, leave: () => void) {
  const stays = ref(false)
  let isBeside = false

  function press({ target }: Event) {
    const { contentEl, activatorEl } = menu.value!
    stays.value = Boolean(contentEl?.querySelector('[aria-expanded="true"]'))
    isBeside = !stays.value && ![contentEl, activatorEl].some((element) => element?.contains(target as Node))
  }

  function release() {
    // Vuetify handles the click shortly after the list has closed.
    setTimeout(() => (stays.value = false), 200)
    if (isBeside) leave()
    isBeside = false
  }

  watch(open, (isOpen, _, onCleanup) => {
    if (!isOpen) return
    document.addEventListener('mousedown', press, true)
    document.addEventListener('click', release, true)
    onCleanup(() => {
      document.removeEventListener('mousedown', press, true)
      document.removeEventListener('click', release, true)
    })
  })

  return stays
}
