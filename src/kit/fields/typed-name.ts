import { watch, type Ref } from 'vue'
import type { VAutocomplete } from 'vuetify/components'
import { saveWaitsFor } from '../forms/awaited'
import { latestOnly } from '../requests/latest-only'
import { logFailure } from '../requests/log'
import { comparable } from '../values/same-text'

const plain = (name: unknown) => comparable(name).replace(/\s+/g, ' ')
/** Removes a leading code such as "E002 - ". */
const withoutCode = (name: string) => name.replace(/^\S*\d\S* - /, '')

/**
 * Returns the only entry with this name. If there is none, its code may be missing, and if `partly` is set, a part
 * of the name is enough.
 */
export function onlyEntry<Entry>(
  entries: readonly Entry[],
  nameOf: (entry: Entry) => unknown,
  typed: string,
  partly = false,
): Entry | undefined {
  const text = plain(typed)
  if (!text) return undefined
  const fits = [
    (name: string) => name === text,
    (name: string) => withoutCode(name) === text,
    (name: string) => partly && name.includes(text),
  ]
  for (const isFound of fits) {
    const found = entries.filter((entry) => isFound(plain(nameOf(entry))))
    if (found.length) return found.length === 1 ? found[0] : undefined
  }
  return undefined
}

/**
 * Chooses the entry whose name the user typed before clicking elsewhere or pressing Tab. The field itself would
 * drop the text. Finding the entry may take a while, so the form around the field waits for it before it saves.
 * Returns listeners for the field, and a function that discards the typed text.
 */
export function useTypedName<Entry>(
  field: Readonly<Ref<VAutocomplete | null>>,
  open: Readonly<Ref<boolean>>,
  pick: {
    /** Returns what is chosen. If it has changed in the meantime, the entry is not chosen. */
    chosen: () => unknown
    find: (typed: string, byTab: boolean) => Promise<Entry | undefined>
    choose: (entry: Entry) => void
  },
) {
  /** What was typed since the last choice. */
  let typed = ''
  let lastKey = ''
  const forget = () => void (typed = '')

  const latest = latestOnly()
  let search = Promise.resolve()
  saveWaitsFor(() => search)

  async function chooseTyped() {
    const before = pick.chosen()
    try {
      const entry = await latest(pick.find(typed, lastKey === 'Tab'))
      if (entry !== undefined && pick.chosen() === before) pick.choose(entry)
    } catch (error) {
      logFailure('Entry with a typed name', error)
    }
  }

  watch(
    () => field.value?.isFocused,
    (isFocused) => {
      if (isFocused) {
        lastKey = ''
        return
      }
      // The text differs if it was cleared in the meantime.
      if (typed && typed === field.value?.search) search = chooseTyped()
      forget()
    },
  )

  // After Escape, the field would open with all entries in spite of the typed text.
  watch(open, (isOpen) => {
    if (isOpen && typed && typed === field.value?.search) field.value.isPristine = false
  })

  return {
    listeners: {
      input: ({ target }: Event) => (typed = (target as HTMLInputElement).value),
      keydown: ({ key }: KeyboardEvent) => (lastKey = key),
      'update:modelValue': forget,
    },
    forget,
  }
}
