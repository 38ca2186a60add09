import { ref, type Ref } from 'vue'
import { mayLeave } from '@/kit/forms/leaving'
import { fingerprint } from '@/kit/forms/unsaved'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { reasonOf } from '@/kit/requests/save-failure'
import type { ListedQuestion } from './question'

interface Series<Listed, Work> {
  first: Work
  /** Returns what the form needs to edit a question again. */
  open(question: Listed): Work | Promise<Work>
  erase(question: Listed): Promise<unknown>
}

/** Lets the user add one question after another, and edit or delete those added so far. */
export function useQuestionSeries<Listed extends ListedQuestion, Work>(series: Series<Listed, Work>) {
  const work = ref(series.first) as Ref<Work>
  /** The key of the form. Each question gets a new form, without the messages of the previous one. */
  const form = ref(0)
  const listed = ref([]) as Ref<Listed[]>

  function begin(next: Work) {
    work.value = next
    form.value++
  }
  function add(question: Listed, next: Work) {
    listed.value.push(question)
    begin(next)
  }

  async function takeOut(question: Listed, run: () => unknown, failure: string) {
    try {
      await run()
      listed.value = listed.value.filter(({ id }) => id !== question.id)
    } catch (error) {
      logFailure('Question', error)
      global_push_toast('error', `${failure} ${reasonOf(error)}`)
    }
  }

  /** The listed question that was edited last, and its form as it was opened. */
  let edited: { question: Listed; opened: string } | undefined
  async function edit(question: Listed) {
    if (!(await mayLeave())) return
    const open = async () => {
      const next = await series.open(question)
      // Lists the previous question again, unless it was changed: its saved answers are then no longer known.
      if (edited?.opened === fingerprint(work.value)) listed.value.push(edited.question)
      edited = { question, opened: fingerprint(next) }
      begin(next)
    }
    await takeOut(question, open, 'The question could not be loaded.')
  }
  const remove = (question: Listed) =>
    takeOut(question, () => series.erase(question), 'The question could not be deleted.')

  return { work, form, listed, add, edit, remove }
}
