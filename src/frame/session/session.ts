import { isColumnChoice } from '@/kit/lists/choice-key'
import type { Id } from '@/kit/values/ids'

// The session: who is signed in, in which entity and with which rights. It is kept in the browser's local
// storage as strings, so it survives a reload. Only `frame/` changes it.

export type SessionKey =
  | 'resultat'
  | 'TOKEN'
  | 'USER_ID'
  | 'USER_NAME'
  | 'USER_EMAIL'
  | 'domain'
  | 'entitydata'
  | 'ENTITY_ID'
  | 'entity_name'
  | 'BRANCH_ID'
  | 'mirovane_product_list'
  | 'features_list'
  | 'MODULE_RIGHTS_DATASET'
  | 'SCREEN_RIGHT_DATASET'
  | 'COMMON_SCREEN_RIGHT_DATASET'
  | 'USER_TYPE'
  | 'USER_TYPES'
  | 'LOGGED_EMP_ID'
  | 'LOGGED_EMP_NO'
  | 'Self_Rating_Setting'
  | 'kpi_calc'
  | 'IS_QZV_FLAG_GLOBAL'

export type SessionEntries = Partial<Record<SessionKey, string>>

export interface Entity {
  id: number
  name: string
}

export interface ModuleRight {
  id: number
  module_code: string
  module_name: string
  active: boolean
}

export type RightName = 'landing' | 'add_screen' | 'edit_screen' | 'delete_screen'

export type ScreenRight = {
  screen_code: string
  modules_rights_id: Id
  /** Whether the module of the screen is active, and its name. */
  hide_all?: boolean
  module_name?: string | false
} & Partial<Record<RightName, boolean>>

/** The prefix of the keys for unfinished work in local storage. */
export const UNFINISHED = 'unfinished_work'

export const session = {
  /** Returns the stored string, or "" if there is none. */
  text: (key: SessionKey): string => localStorage.getItem(key) ?? '',

  /** Returns the stored integer, or null if there is none. */
  number(key: SessionKey): number | null {
    const value = Number.parseInt(session.text(key), 10)
    return Number.isNaN(value) ? null : value
  },

  /** Returns the stored list. It is empty if it is missing or cannot be read. */
  list<T>(key: SessionKey): T[] {
    try {
      const value: unknown = JSON.parse(session.text(key) || '[]')
      return Array.isArray(value) ? value : []
    } catch {
      return []
    }
  },

  store(entries: SessionEntries) {
    for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, value)
  },

  remove(...keys: SessionKey[]) {
    for (const key of keys) localStorage.removeItem(key)
  },

  /** Clears the session, but keeps the columns that the user has chosen for lists, and unfinished work. */
  empty() {
    for (const key of Object.keys(localStorage)) {
      if (!isColumnChoice(key) && !key.startsWith(UNFINISHED)) localStorage.removeItem(key)
    }
    // Holds unsaved form entries on computers.
    sessionStorage.clear()
  },
}

/** The `domain` of the platform owner's session. For tenant users, it is the tenant's prefix. */
export const OWNER_DOMAIN = 'admin'

export const isPlatformOwner = () => session.text('domain') === OWNER_DOMAIN
