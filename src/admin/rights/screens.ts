import type { MasterScreens } from '@/frame/masters/master-screens'

const code = 'COMMON_SCN_MODULES'

/** Returns the page of a list. Modules and screens share one page. */
const listOf = (table: string) => ({ path: `/modules?table=${table}`, name: 'modules' })

const placesOf = (table: string, stem: string): MasterScreens['places'] => ({
  landing: listOf(table),
  add: { path: `/add${stem}`, name: `add${stem}` },
  edit: { path: `/edit${stem}/:id`, name: `edit${stem}` },
})

export const catalogueScreens = {
  modules: { code, places: placesOf('modules', 'modules') },
  screens: { code, places: placesOf('screens', 'screen') },
}
