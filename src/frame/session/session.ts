import { isColumnChoice } from '@/kit/lists/choice-key'

/**
 * The session record: who is signed in, where, and with which rights. It lives in the browser's local
 * storage as plain texts, outlives a reload, and only the frame writes it.
 */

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
  | 'url'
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
  modules_rights_id: number
  /** The switch and the name of the module that owns the screen. */
  hide_all?: boolean
  module_name?: string | false
} & Partial<Record<RightName, boolean>>

/** Begins the names under which the browser keeps, for each user, what has to be finished at his next visit. */
export const UNFINISHED = 'unfinished_work'

export const session = {
  /** The stored text, empty when there is none. */
  text: (key: SessionKey): string => localStorage.getItem(key) ?? '',

  /** The stored whole number; null when nothing or no number is stored. */
  number(key: SessionKey): number | null {
    const value = Number.parseInt(session.text(key), 10)
    return Number.isNaN(value) ? null : value
  },

  /** A stored list; an absent or unreadable one counts as empty. */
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

  /** Forgets everything that this browser knows of the user, but not which columns its lists show, nor his unfinished work. */
  empty() {
    for (const key of Object.keys(localStorage)) {
      if (!isColumnChoice(key) && !key.startsWith(UNFINISHED)) localStorage.removeItem(key)
    }
  },
}

/** The platform owner signs in under this name in place of a tenant's prefix. */
export const OWNER_DOMAIN = 'admin'

export const isPlatformOwner = () => session.text('domain') === OWNER_DOMAIN
