import { computed, reactive, ref } from 'vue'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { $tenant } from '../requests/http'
import { session } from './session'

/** The role of administrators. */
const ADMIN = 'Admin'

/**
 * Loads the roles of the signed-in user. Until they are known, the user does not count as an administrator.
 */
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
    /**
     * Whether the roles could not be loaded. Tell the user, because administrators then have fewer options.
     */
    hasFailed,
    readAgain: () => (reading = read()),
    /** Resolves when the roles have been loaded, or when that has failed. */
    whenRead: () => reading,
  })
}
