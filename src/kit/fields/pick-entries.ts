import { computed, ref, watch } from 'vue'
import { asList, type Rows } from '../lists/listed-rows'
import { compareValues } from '../lists/record-rows'
import { groupByFirst } from '../values/groups'
import { firstFound } from './find-text'
import { onlyEntry } from './typed-name'

/** The props that the pick lists have in common. */
export interface PickEntries {
  /**
   * The records or plain values to choose from; if several have the same value, the first one counts. Pass a
   * loaded list itself, not its rows: the pick list then says if it could not be loaded, and retries.
   */
  items: Rows<unknown>
  itemTitle?: string
  itemValue?: string
  /** Values to leave out. A chosen value always stays. */
  except?: readonly unknown[]
  /** Entries that name chosen values which are no longer in the list. */
  former?: readonly unknown[]
  /** What the open list says if there is nothing to choose from, such as "Add it under "Areas"". */
  empty?: string
}

/** Returns a field of an item, such as its title or its value. Plain values are returned as they are. */
export const fieldOf = (item: unknown, field: string): unknown =>
  item instanceof Object ? Reflect.get(item, field) : item

/** The server also uses 0 for "nobody". */
const isNobody = (value: unknown) => String(value) === '0'

/** Lists with more entries than this are too long to read, so their entries need an order and a search. */
export const LONG = 30

/**
 * Returns the entries of a pick list, and which of them are chosen. Ids are compared by value, because some
 * responses contain them as numbers and others as strings. A closed list only holds the chosen entries, so
 * that a form can have many pick lists over thousands of people.
 */
export function usePickEntries(
  props: PickEntries & Required<Pick<PickEntries, 'itemTitle' | 'itemValue'>>,
  chosen: () => readonly unknown[],
) {
  const list = computed(() => asList(props.items))
  const idOf = (item: unknown) => String(fieldOf(item, props.itemValue))
  /** A copy, because reading thousands of values through the host's reactive list is much slower. */
  const picked = computed(() => [...chosen()])

  function withoutEntry(value: unknown) {
    if (list.value.rows.some((item) => !(item instanceof Object))) return value
    const { count, failed } = list.value
    const title = failed ? 'Could not be loaded' : count === undefined ? '' : 'No longer in use'
    // If one field is both title and value, the entry shows its value.
    return { [props.itemTitle]: title, [props.itemValue]: value }
  }

  /** The entries of the chosen values, by id. An entry that has left the list is kept while it is chosen. */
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

  /** The chosen values with the same type as in their entries. */
  const values = computed<readonly unknown[]>((before = []) => {
    const spelled = current.value.map((item) => fieldOf(item, props.itemValue))
    const isSame = (list: readonly unknown[]) =>
      spelled.length === list.length && spelled.every((value, place) => value === list[place])
    // Returns the same list if possible: the field would treat a new one as a change by the user, and
    // validate it.
    if (isSame(picked.value)) return chosen()
    return isSame(before) ? before : spelled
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
  /** Stays the same while values are chosen, so that the menu is not rendered again. */
  const offered = computed(() => {
    const hidden = left.value
    const byId = new Map<string, unknown>()
    for (const item of list.value.rows) {
      const id = idOf(item)
      if (!hidden.has(id) && !byId.has(id)) byId.set(id, item)
    }
    return { byId, all: [...byId.values()] }
  })
  const complete = computed(() => {
    const { byId, all } = offered.value
    const others = new Map<string, unknown>()
    for (const item of current.value) if (!byId.has(idOf(item))) others.set(idOf(item), item)
    return others.size ? [...all, ...others.values()] : all
  })
  const items = computed(() => (drawn.value ? complete.value : current.value))

  /** Sorts the entries of a long list from the server by title. Plain arrays keep their order. */
  function inOrder(entries: readonly unknown[], all = items.value): readonly unknown[] {
    if (!('readAgain' in props.items) || props.items.keepsOrder || all.length <= LONG) return entries
    const titled = entries.map((entry) => ({ entry, title: String(fieldOf(entry, props.itemTitle) ?? '') }))
    return titled.sort((one, other) => compareValues(one.title, other.title)).map(({ entry }) => entry)
  }
  const sorted = computed(() => inOrder(items.value))

  /** Returns the entries under headings, which keep the order of the list. */
  const underHeadings = (groupBy: string): unknown[] =>
    groupByFirst(items.value, (item) => fieldOf(item, groupBy)).flatMap((group) => {
      const name = fieldOf(group[0], groupBy) || 'Others'
      return [{ type: 'subheader', [props.itemTitle]: name }, ...inOrder(group)]
    })

  const titleOf = (item: unknown) => fieldOf(item, props.itemTitle)

  const isLate = () => list.value.reading || Boolean(list.value.waitsFor)
  /** The functions with which `useTypedName` finds the typed entry. */
  const typedEntry = {
    chosen,
    valueOf: (item: unknown) => fieldOf(item, props.itemValue),
    isLate,
    /**
     * Returns the typed entry. If Tab or Enter came before the list was loaded, this is the first one found.
     */
    async find(typed: string, byKey: boolean, earlier: Promise<unknown>) {
      const wasLate = isLate()
      if (list.value.waitsFor) await earlier
      if (list.value.reading) await new Promise((end) => watch(() => list.value.reading, end, { once: true }))
      const all = complete.value
      return byKey && wasLate ? firstFound(inOrder(all, all), titleOf, typed) : onlyEntry(all, titleOf, typed)
    },
  }

  return {
    list,
    /** Whether entries are missing. The menu then says why. */
    isUnread: computed(() => {
      const { failed, count, waitsFor } = list.value
      return failed || count === undefined || Boolean(waitsFor)
    }),
    /** The text of an empty list. If only a search finds nothing, the field shows its default text. */
    noDataText: computed(() => (list.value.rows.length ? undefined : props.empty)),
    open,
    current,
    values,
    /** The entries in the order of the list, in which several values are also saved. */
    items,
    /** The entries in the order in which to show them. */
    sorted,
    underHeadings,
    typedEntry,
    /** Removes the entries once the menu has closed. */
    menu: { onAfterLeave: () => (drawn.value = open.value) },
  }
}
