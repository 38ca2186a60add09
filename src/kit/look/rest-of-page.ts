import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/** The height of a list that shows only its headings and three rows. */
const LOWEST = 170

/**
 * Sets `--rest-of-page` on a list at the end of a page: the height of everything on the page except the list. The
 * list can then use the space that is left without making the page scroll. If too little is left, the page has to
 * scroll anyway, so the property is not set.
 */
export function measureRestOfPage(list: Readonly<Ref<HTMLElement | null>>) {
  const pageOf = (element: Element | null) => element?.closest('main > *')
  const observer = new ResizeObserver(() => {
    const element = list.value
    const page = pageOf(element)
    if (!element?.offsetHeight || !page) return
    const rest = restOfPage(element, page)
    const fits = isAtEnd(element.parentElement!, page) && window.innerHeight - rest >= LOWEST
    element.style.setProperty('--rest-of-page', fits ? `${rest}px` : '')
  })
  onMounted(() => {
    const page = pageOf(list.value)
    if (!page) return
    observer.observe(page)
    // Messages take room below the page, and the list gets it back when they have gone.
    observer.observe(page.parentElement!)
  })
  onBeforeUnmount(() => observer.disconnect())
}

/** The list itself is left out, because its height depends on the result. */
function restOfPage(list: Element, page: Element): number {
  const { top, bottom } = list.getBoundingClientRect()
  const below = list.parentElement!.getBoundingClientRect().bottom - bottom
  // On phones, the page ends above the navigation bar.
  let room = spaceBelow(page.parentElement!, 'paddingBottom')
  for (let part = list.parentElement!; part !== page; part = part.parentElement!)
    room += spaceBelow(part, 'marginBottom') + spaceBelow(part.parentElement!, 'paddingBottom')
  return top - document.documentElement.getBoundingClientRect().top + below + room
}

const spaceBelow = (element: Element, kind: 'marginBottom' | 'paddingBottom') =>
  Number.parseFloat(getComputedStyle(element)[kind]) || 0

/** Whether nothing on the page is below an element. */
function isAtEnd(element: Element, page: Element): boolean {
  const { bottom } = element.getBoundingClientRect()
  for (let part = element; part !== page; part = part.parentElement!)
    for (let next = part.nextElementSibling; next; next = next.nextElementSibling)
      if (next.clientHeight && next.getBoundingClientRect().top >= bottom) return false
  return true
}
