import { computed, nextTick, onBeforeUnmount, onMounted, ref, shallowRef, type Ref } from 'vue'
import { isPrinting } from '../look/printing'

/** Tables with no more lines than this are drawn as a whole. */
const FEW = 30
/** How far beyond the visible part lines are drawn, in pixels. */
const AHEAD = 400

/**
 * Returns the lines of a long table that have to be drawn: those in view and some around them, always whole
 * records. Empty space replaces the others.
 */
export function useLinesInView<Line extends { span: number }>(
  scroller: Readonly<Ref<HTMLElement | null>>,
  lines: Readonly<Ref<readonly Line[]>>,
  /** Whether the table can be drawn as a whole to print it. */
  isPrintable: () => boolean = () => true,
) {
  const height = ref(44)
  const reach = shallowRef({ first: 0, last: FEW })
  const isLong = computed(() => lines.value.length > FEW && !(isPrinting.value && isPrintable()))

  const range = computed(() => {
    const all = lines.value
    if (!isLong.value) return { first: 0, last: all.length }
    let first = Math.min(reach.value.first, all.length - 1)
    let last = Math.min(reach.value.last, all.length)
    while (first > 0 && !all[first]!.span) first--
    while (last < all.length && !all[last]!.span) last++
    return { first, last }
  })

  function look() {
    const element = scroller.value
    if (!element || !isLong.value) return
    const top = element.scrollTop / height.value
    const bottom = top + element.clientHeight / height.value
    const ahead = AHEAD / height.value
    const { first, last } = reach.value
    // Draws more only when half of the extra lines have been used up.
    if (first <= Math.max(0, top - ahead / 2) && last >= Math.min(lines.value.length, bottom + ahead / 2))
      return
    reach.value = { first: Math.max(0, Math.floor(top - ahead)), last: Math.ceil(bottom + ahead) }
  }

  /** Measures the height of a line, which is greater if lines are cards. */
  function measure() {
    const drawn = scroller.value?.querySelectorAll<HTMLElement>('[data-line]')
    if (!drawn?.length || !isLong.value) return
    const room =
      drawn[drawn.length - 1]!.getBoundingClientRect().bottom - drawn[0]!.getBoundingClientRect().top
    if (room > 0) height.value = room / (range.value.last - range.value.first)
    look()
  }
  const observer = new ResizeObserver(measure)
  onMounted(() => observer.observe(scroller.value!))
  onBeforeUnmount(() => observer.disconnect())

  return {
    isLong,
    drawn: computed(() => lines.value.slice(range.value.first, range.value.last)),
    above: computed(() => range.value.first * height.value),
    below: computed(() => (lines.value.length - range.value.last) * height.value),
    look,
    /** Scrolls to a line that may not have been drawn yet. */
    async show(place: number) {
      const element = scroller.value!
      element.scrollTop = place * height.value - element.clientHeight / 2
      look()
      await nextTick()
    },
  }
}
