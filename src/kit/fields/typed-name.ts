import { nextTick, onBeforeUnmount, watch, type Ref } from 'vue'
import type { VAutocomplete } from 'vuetify/components'
import { saveWaitsFor } from '../forms/awaited'
import { latestOnly } from '../requests/latest-only'
import { logFailure } from '../requests/log'
import { plainMarks } from '../values/alike'
import { comparable } from '../values/same-text'

const plain = (name: unknown) => comparable(name).replace(/\s+/g, ' ')
/** Removes a leading code such as "E002 - ". */
const withoutCode = (name: string) => name.replace(/^\S*\d\S* - /, '')

/** Returns the only entry with this name, or undefined. A code before the name need not be typed. */
export function onlyEntry<Entry>(
  entries: readonly Entry[],
  nameOf: (entry: Entry) => unknown,
  typed: string,
): Entry | undefined {
  const text = plain(typed)
  if (!text) return undefined
  const fits = [
    (name: string) => name === text,
    (name: string) => withoutCode(name) === text,
    (name: string) => [name, withoutCode(name)].map(plainMarks).includes(plainMarks(text)),
  ]
  for (const isFound of fits) {
    const found = entries.filter((entry) => isFound(plain(nameOf(entry))))
    if (found.length) return found.length === 1 ? found[0] : undefined
  }
  return undefined
}

/**
 * Shows the name of the chosen entry if it is loaded while the field has the focus. Selects it, so that
 * typing replaces it. Vuetify would keep the old text.
 */
export function useLateName(field: Readonly<Ref<VAutocomplete | null>>, name: () => string) {
  watch(name, async (text) => {
    const { isFocused, isPristine, menu: wasOpen, search } = field.value ?? {}
    if (!isFocused || !isPristine || search === text) return
    field.value!.search = text
    await nextTick()
    // This must not count as a search by the user, which would also open the list.
    field.value!.isPristine = true
    if (text) field.value!.menu = Boolean(wasOpen)
    field.value!.$el.querySelector('input:focus')?.select()
  })
}

/** Ends when the searches for typed names have ended that have begun so far, in all fields. */
let running: Promise<unknown> = Promise.resolve()

/**
 * Chooses the entry whose name the user typed before clicking elsewhere. Does the same after Tab or Enter if
 * the entries were still loading. Vuetify would drop the text. The form around the field waits for the entry
 * before it saves. Returns listeners for the field, and a function that discards the typed text.
 */
export function useTypedName<Entry>(
  field: Readonly<Ref<VAutocomplete | null>>,
  open: Ref<boolean>,
  pick: {
    /** Returns the chosen values. If they have changed in the meantime, the entry is not chosen. */
    chosen: () => readonly unknown[]
    valueOf: (entry: Entry) => unknown
    /** Whether the entries for the typed text are still loading. */
    isLate: () => boolean
    /**
     * Returns the typed entry. After Tab or Enter, a part of the name may be enough. `earlier` ends when the fields
     * that the user has left before have got their entries, on which the list may depend.
     */
    find: (typed: string, byKey: boolean, earlier: Promise<unknown>) => Promise<Entry | undefined>
    choose: (entry: Entry) => void
    /** Whether Escape also discards a name that was typed in full. */
    isCancellable?: () => boolean
    /** Called when the user has confirmed or left the typed text, unless Escape has closed the list. */
    onSought?: (typed: string, found: Promise<Entry | undefined>) => void
  },
) {
  /** What was typed since the last choice. */
  let typed = ''
  let lastKey = ''
  /** Whether Escape has closed the list, and it has not been opened again. A part of a name then chooses nothing. */
  let hasEscaped = false
  /** Whether Escape was pressed after the last letter. The list may have opened again by itself since. */
  let isDiscarded = false
  const forget = () => void (typed = '')

  const isForSeveral = () => Boolean(field.value?.$props.multiple)
  const latest = latestOnly()
  let search: Promise<unknown> = Promise.resolve()
  saveWaitsFor(() => search)
  /** Ends when the field disappears. Other fields then no longer wait for its entry. */
  const gone = new Promise<void>((end) => onBeforeUnmount(end))

  /**
   * Chooses the typed entry, and returns it if it was found. A field for several values adds all names typed
   * while its list is loading. Other fields only take the last one.
   */
  function chooseTyped(): Promise<Entry | undefined> {
    const earlier = running
    const byKey = ['Tab', 'Enter'].includes(lastKey) && !hasEscaped
    const sought = pick.find(typed, byKey, earlier)
    if (!hasEscaped) pick.onSought?.(typed, sought)
    const found = sought.catch((error: unknown) => {
      logFailure('Entry with a typed name', error)
      return undefined
    })
    const chosen = isForSeveral()
      ? search.then(() => choose(found, earlier))
      : choose(latest(earlier.then(() => found)), earlier)
    search = chosen
    running = Promise.all([earlier, Promise.race([chosen, gone])])
    return chosen
  }

  async function choose(found: Promise<Entry | undefined>, earlier: Promise<unknown>) {
    // A new country clears the state, for example.
    await earlier
    const before = String(pick.chosen())
    const entry = await found
    if (entry === undefined || String(pick.chosen()) !== before) return undefined
    const wasOpen = open.value
    pick.choose(entry)
    await nextTick()
    // Vuetify opens the list if it was empty before. It would cover the next field.
    if (!wasOpen) open.value = false
    return entry
  }

  watch(
    () => field.value?.isFocused,
    (isFocused) => {
      if (isFocused) {
        lastKey = ''
        return
      }
      const isCancelled = isDiscarded && pick.isCancellable?.()
      // The text differs if it was cleared in the meantime.
      if (typed && typed === field.value?.search && !isCancelled) void chooseTyped()
      forget()
    },
  )

  // After Escape, the field would open with all entries in spite of the typed text.
  watch(open, (isOpen) => {
    if (isOpen) hasEscaped = false
    if (isOpen && typed && typed === field.value?.search) field.value.isPristine = false
  })

  /**
   * Completes an Enter that Vuetify ignores: the first entry found is already chosen, or is still loading. If
   * nothing was found, selects the text, so that the next name replaces it.
   */
  async function enter() {
    // Enter may only open the list again.
    const wasClosed = hasEscaped
    await nextTick()
    const { search: text, filteredItems, $el } = field.value!
    if (!typed || typed !== text) return
    if (pick.isLate()) return enterLate()
    const first = filteredItems.find(({ type }) => type === 'item')
    if (!first && !wasClosed) $el.querySelector('input:focus')?.select()
    if (
      !first ||
      !pick
        .chosen()
        .map(String)
        .includes(String(pick.valueOf(first.raw)))
    )
      return
    if (isForSeveral()) field.value!.search = ''
    else field.value!.select(first)
  }

  /**
   * Closes the list while the entry is being found. A field for one value opens it again if there is none.
   */
  async function enterLate() {
    const text = typed
    const chosen = chooseTyped()
    forget()
    if (isForSeveral()) field.value!.search = ''
    await nextTick()
    Object.assign(field.value!, { isPristine: true, menu: false })
    if ((await chosen) !== undefined || !field.value?.isFocused || field.value.search !== text) return
    typed = text
    open.value = true
  }

  /**
   * Makes Space open the list if the field is empty or its whole text is selected. A typed space would
   * replace the name and match every entry.
   */
  function openBySpace(event: KeyboardEvent) {
    const { value, selectionStart, selectionEnd, readOnly } = event.target as HTMLInputElement
    if (readOnly || selectionStart !== 0 || selectionEnd !== value.length) return
    event.preventDefault()
    open.value = true
  }

  return {
    listeners: {
      input({ target }: Event) {
        typed = (target as HTMLInputElement).value
        isDiscarded = false
        latest.drop()
      },
      keydown(event: KeyboardEvent) {
        lastKey = event.key
        if (event.key === 'Escape') hasEscaped = isDiscarded = true
        else if (event.key === 'Enter') void enter()
        else if (event.key === ' ') openBySpace(event)
      },
      'update:modelValue'() {
        forget()
        latest.drop()
      },
    },
    forget,
  }
}
