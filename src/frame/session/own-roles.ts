import { computed, reactive, ref } from 'vue'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { $tenant } from '../requests/http'
import { session } from './session'

/** The role whose holders act for everybody. */
const ADMIN = 'Admin'

/** The names of the signed-in user's roles. As long as they are not known, nobody is an administrator. */
export function useOwnRoles() {
  const names = ref<string[]>([])
  const hasFailed = ref(false)

  async function read() {
    try {
      const { data } = await $tenant.get(path`get_roles_logged_data/${session.number('USER_ID') ?? 0}`)
      names.value = data.data?.roles_name ?? []
      hasFailed.value = false
    } catch (error) {
      logFailure('Own roles', error)
      hasFailed.value = true
    }
  }
  let reading = read()

  return reactive({
    isAdmin: computed(() => names.value.includes(ADMIN)),
    /** An administrator looks like everybody else then, which has to be told. */
    hasFailed,
    readAgain: () => (reading = read()),
    /** Ends when the answer has come, or none will. */
    whenRead: () => reading,
  })
}
