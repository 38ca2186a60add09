import { reactive, ref } from 'vue'
import { useRecordList } from '@/frame/requests/record-list'
import { derivedList } from '@/kit/lists/listed-rows'
import { formsWith, type MasterForm } from './master-form'
import { formsQuery } from './store-form'

/** Loads the forms that the user has created or may fill in, and searches among them. */
export function useForms() {
  const all = useRecordList<MasterForm>('get_all_forms_master', { params: formsQuery })

  const search = ref('')
  const list = derivedList(() => formsWith(search.value, all.rows), all)

  function find(text: string) {
    search.value = text
    if (!text) void all.readAgain()
  }

  return reactive({ all, list, search, find, readAgain: () => all.readAgain() })
}
