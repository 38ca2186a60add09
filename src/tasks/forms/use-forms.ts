import { computed, reactive, ref } from 'vue'
import { useRecordList } from '@/frame/requests/record-list'
import { derivedList } from '@/kit/lists/listed-rows'
import { formsWith, type MasterForm } from './master-form'
import { formsQuery } from './store-form'

/** Loads the forms that the user has created or may fill in, and searches among them. */
export function useForms() {
  const all = useRecordList<MasterForm>('get_all_forms_master', { params: formsQuery })

  /**
   * The search texts typed since the field was last empty. Each one narrows the results of the previous one.
   */
  const typed = ref<string[]>([])
  const search = computed(() => typed.value.at(-1) ?? '')
  const found = computed(() => typed.value.reduce((forms, text) => formsWith(text, forms), all.rows))
  const list = derivedList(() => found.value, all)

  function find(text: string) {
    if (text) typed.value.push(text)
    else void readAll()
  }

  function readAll() {
    typed.value = []
    return all.readAgain()
  }

  /** Reloads the forms and keeps the current search. */
  function readAgain() {
    typed.value = typed.value.slice(-1)
    return all.readAgain()
  }

  return reactive({ all, list, search, find, readAgain })
}
