import { computed, reactive, ref } from 'vue'
import { useRecordList } from '@/frame/requests/record-list'
import { derivedList } from '@/kit/lists/listed-rows'
import { formsWith, type MasterForm } from './master-form'
import { formsQuery } from './store-form'

/** The forms that the signed-in user has drawn up or may fill in, and the search among them. */
export function useForms() {
  const all = useRecordList<MasterForm>('get_all_forms_master', { params: formsQuery })

  /** What has been typed since the field was empty: each text narrows what the one before has left. */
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

  /** After a change; what is looked for stays. */
  function readAgain() {
    typed.value = typed.value.slice(-1)
    return all.readAgain()
  }

  return reactive({ all, list, search, find, readAgain })
}
