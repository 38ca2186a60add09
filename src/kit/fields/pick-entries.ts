import { computed, ref, watch } from 'vue'
import { asList, type Rows } from '../lists/listed-rows'
import { groupByFirst } from '../values/groups'

/** What both pick lists know of their entries. */
export interface PickEntries {
  /**
   * Records or plain values to choose from; of several with the same value the first counts. A list that is read from
   * the back end is handed over as it is: the pick list says when it could not be read, and reads it again.
   */
  items: Rows<unknown>
  itemTitle?: string
  itemValue?: string
  /** Values that are not on offer; what is chosen always stays. */
  except?: readonly unknown[]
  /** Entries by which a chosen one is named that is no longer on the list. */
  former?: readonly unknown[]
}

/** A field of a pick list's item (what it shows or keeps); plain items stand for themselves. */
export const fieldOf = (item: unknown, field: string): unknown =>
  item instanceof Object ? Reflect.get(item, field) : item

/** The back end also writes 0 for "nobody". */
const isNobody = (value: unknown) => String(value) === '0'

/** The entries with a heading above each group. */
export const underHeadings = (items: readonly unknown[], groupBy: string, itemTitle: string): unknown[] =>
  groupByFirst(items, (item) => fieldOf(item, groupBy)).flatMap((group) => {
    const name = fieldOf(group[0], groupBy) || 'Others'
    return [{ type: 'subheader', [itemTitle]: name }, ...group]
  })

/**
 * The entries of a pick list and those chosen among them. Ids are compared by value, as they come as numbers from one
 * answer and as texts from another. A closed list holds nothing but what is chosen, so that a form can have many
 * fields over thousands of people.
 */
export function usePickEntries(
  props: PickEntries & Required<Pick<PickEntries, 'itemTitle' | 'itemValue'>>,
  chosen: () => readonly unknown[],
) {
  const list = computed(() => asList(props.items))
  const idOf = (item: unknown) => String(fieldOf(item, props.itemValue))
  /** Thousands of values are read much faster from a list of their own than through that of the host. */
  const picked = computed(() => [...chosen()])

  function withoutEntry(value: unknown) {
    if (list.value.rows.some((item) => !(item instanceof Object))) return value
    const { count, failed } = list.value
    const title = failed ? 'Could not be loaded' : count === undefined ? '' : 'No longer in use'
    // Where a name is what is kept, it also tells what was chosen.
    return { [props.itemTitle]: title, [props.itemValue]: value }
  }

  /** The entries of what is chosen, by their ids. One that the list no longer offers keeps its name while it stays. */
  const known = computed<Map<string, unknown>>((before) => {
    const ids = new Set(picked.value.map(String))
    const found = new Map<string, unknown>()
    for (const items of [list.value.rows, props.former ?? [], before?.values() ?? []]) {
      for (const item of items) {
        if (found.size === ids.size) return found
        const id = idOf(item)
        if (ids.has(id) && !found.has(id)) found.set(id, item)
      }
    }
    return found
  })

  const current = computed(() => {
    const entries = known.value
    return picked.value
      .map((value) => entries.get(String(value)) ?? (isNobody(value) ? undefined : withoutEntry(value)))
      .filter((entry) => entry !== undefined)
  })

  /** The values as their entries spell them. */
  const values = computed(() => {
    const spelled = current.value.map((item) => fieldOf(item, props.itemValue))
    // A field takes a new list for a change by the user, and judges it.
    const given = picked.value
    const isSame = spelled.length === given.length && spelled.every((value, place) => value === given[place])
    return isSame ? chosen() : spelled
  })

  const open = ref(false)
  const drawn = ref(false)
  watch(open, (isOpen) => {
    if (!isOpen) return
    drawn.value = true
    if (list.value.failed) list.value.readAgain()
  })

  const left = computed(() => {
    const ids = new Set((props.except ?? []).map(String))
    if (ids.size) for (const value of picked.value) ids.delete(String(value))
    return ids
  })
  /** What the list offers by itself stays the same while values are chosen, so that the menu is not made anew. */
  const offered = computed(() => {
    const hidden = left.value
    const byId = new Map<string, unknown>()
    for (const item of list.value.rows) {
      const id = idOf(item)
      if (!hidden.has(id) && !byId.has(id)) byId.set(id, item)
    }
    return { byId, all: [...byId.values()] }
  })
  const items = computed(() => {
    if (!drawn.value) return current.value
    const { byId, all } = offered.value
    const others = new Map<string, unknown>()
    for (const item of current.value) if (!byId.has(idOf(item))) others.set(idOf(item), item)
    return others.size ? [...all, ...others.values()] : all
  })

  return {
    list,
    /** Entries are missing, and the menu says why. */
    isUnread: computed(() => {
      const { failed, count, waitsFor } = list.value
      return failed || count === undefined || Boolean(waitsFor)
    }),
    open,
    current,
    values,
    items,
    /** The entries go once the menu is out of sight. */
    menu: { onAfterLeave: () => (drawn.value = open.value) },
  }
}
