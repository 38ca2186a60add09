import { ref, watch } from 'vue'

const HEADING = 'h1, h2, .v-toolbar-title, .v-card-title'

/** Returns a dialog's name for screen readers: its heading, which may appear or change later. */
export function useHeadingName(content: () => HTMLElement | undefined) {
  const name = ref<string>()
  watch(
    content,
    (element, _, onCleanup) => {
      if (!element) return
      const read = () => (name.value = element.querySelector(HEADING)?.textContent?.trim() || undefined)
      const observer = new MutationObserver(read)
      observer.observe(element, { childList: true, subtree: true, characterData: true })
      onCleanup(() => observer.disconnect())
      read()
    },
    { flush: 'post' },
  )
  return name
}
