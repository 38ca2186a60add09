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
 * How several lines stand on a screen that is wide enough: below each other, each with its questions ("blocks") or with
 * those of the first line as a head ("rows"), or beside each other ("columns"). On a phone every line has its questions.
 */
export type AnswerLayout = 'blocks' | 'rows' | 'columns'

/** What differs where a form is answered. */
export interface AnswerHost<Item> {
  titleOf: (item: Item) => string
  layout: AnswerLayout
  /** The layout of a form that was defined as inverted. */
  inverted: AnswerLayout
  /** Added lines carry a key. */
  keysLines: boolean
}

/** The state of an `AnswerForm`, and what its buttons do. */
export type AnswerSheet = Omit<ReturnType<typeof useAnswers>, 'openformdetails'>

export function useAnswers<Item>(host: AnswerHost<Item>) {
  const dynamic_form = ref(false)
  const name = ref('')
  const layout = ref<AnswerLayout>('blocks')
  const form_data_main = ref<AnswerLine[]>([])
  let end: (answers: AnswerLine[] | null) => void = () => {}

  /**
   * Asks the questions of some work and answers with the lines, or with null when the form was closed without saving.
   * Work without questions has no lines, and nobody is asked.
   */
  async function openformdetails(item: Item & Asking): Promise<AnswerLine[] | null> {
    const lines = openingLines(item)
    if (lines.length === 0) return []
    form_data_main.value = lines
    name.value = host.titleOf(item)
    layout.value = isInverted(lines) ? host.inverted : host.layout
    dynamic_form.value = true
    const answers = await new Promise<AnswerLine[] | null>((resolve) => (end = resolve))
    dynamic_form.value = false
    // When the work cannot be stored, its answers are still there at the next try.
    item.completed_form_data = answers
    return answers
  }

  const addmore = () =>
    form_data_main.value.push(addedLine(form_data_main.value[0]!, host.keysLines ? lineKey() : undefined))
  const remove_line = (index: number) => form_data_main.value.splice(index, 1)

  return reactive({
    dynamic_form,
    name,
    layout,
    form_data_main,
    openformdetails,
    addmore,
    remove_line,
    saveFormdata: () => end(storedAnswers(form_data_main.value)),
    cancelformdata: () => end(null),
  })
}
