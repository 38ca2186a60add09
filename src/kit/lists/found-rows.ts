import { onUnmounted, toRaw, watch } from 'vue'
import { asList, type Rows } from './listed-rows'

type Found = () => readonly object[]

/** What the tables of the page have found in their lists, in the order in which they show it. */
const finders = new WeakMap<object, Found>()

/** Lets others, such as a button elsewhere on the page, know which rows a table shows over all its pages. */
export function tellFound(list: () => object, found: Found) {
  const forget = (told: object) => finders.get(told) === found && finders.delete(told)
  watch(
    () => toRaw(list()),
    (told, before) => {
      if (before) forget(before)
      finders.set(told, found)
    },
    { immediate: true },
  )
  onUnmounted(() => forget(toRaw(list())))
}

/** The rows of a list that its table shows, or all of them where no table does. */
export const foundIn = <Row>(list: Rows<Row>): readonly Row[] =>
  (finders.get(toRaw(list)) as (() => readonly Row[]) | undefined)?.() ?? asList(list).rows
