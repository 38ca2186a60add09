import { reactive, ref } from 'vue'
import {
  addedLine,
  isInverted,
  lineKey,
  openingLines,
  storedAnswers,
  type AnswerLine,
  type Asking,
} from './answer-lines'

/**
 * How the lines of a form are arranged on a wide screen: one below the other, each with its questions
 * ("blocks"); as a table with the questions as its headings ("rows"); or side by side ("columns"). Phones
 * always use "blocks".
 */
export type AnswerLayout = 'blocks' | 'rows' | 'columns'

/** What differs between the screens on which forms are answered. */
export interface AnswerHost<Item> {
  titleOf: (item: Item) => string
  layout: AnswerLayout
  /** The layout of forms that were defined as inverted. */
  inverted: AnswerLayout
  /** Whether added lines are stored with a key. */
  keysLines: boolean
  /** Returns a name with the user and the record, to keep the answers if a phone reloads the page. */
  keptAs?: (item: Item) => string
}

/** The state of an `AnswerForm` and what its buttons do. */
export type AnswerSheet = Omit<ReturnType<typeof useAnswers>, 'openformdetails'>

export function useAnswers<Item>(host: AnswerHost<Item>) {
  const dynamic_form = ref(false)
  const name = ref('')
  const kept = ref('')
  const layout = ref<AnswerLayout>('blocks')
  const form_data_main = ref<AnswerLine[]>([])
  let end: (answers: AnswerLine[] | null) => void = () => {}

  /**
   * Opens the form of a record. Returns the answered lines, or null if the user closes the form without
   * saving. Returns an empty list, without asking, if there are no questions.
   */
  async function openformdetails(item: Item & Asking): Promise<AnswerLine[] | null> {
    const lines = openingLines(item)
    if (lines.length === 0) return []
    form_data_main.value = lines
    name.value = host.titleOf(item)
    kept.value = host.keptAs?.(item) ?? ''
    layout.value = isInverted(lines) ? host.inverted : host.layout
    dynamic_form.value = true
    const answers = await new Promise<AnswerLine[] | null>((resolve) => (end = resolve))
    dynamic_form.value = false
    // The next attempt starts with these answers if the record cannot be saved. "Close" discards them, with
    // any earlier ones.
    item.completed_form_data = answers
    return answers
  }

  const addmore = () =>
    form_data_main.value.push(addedLine(form_data_main.value[0]!, host.keysLines ? lineKey() : undefined))
  const remove_line = (index: number) => form_data_main.value.splice(index, 1)

  return reactive({
    dynamic_form,
    name,
    kept,
    layout,
    form_data_main,
    openformdetails,
    restore: (lines: AnswerLine[]) => void (form_data_main.value = lines),
    addmore,
    remove_line,
    saveFormdata: () => end(storedAnswers(form_data_main.value)),
    cancelformdata: () => end(null),
  })
}
