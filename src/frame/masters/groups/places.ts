import type { MasterScreens } from '../master-screens'

/**
 * Returns the paths and route names of a master's three screens. `forms` and `names` replace the beginning of
 * the forms' paths and of the route names.
 */
export const organisationPlaces = (
  list: string,
  { forms = list, names = list }: { forms?: string; names?: string } = {},
): MasterScreens['places'] => ({
  landing: { path: `/${list}`, name: `${names}_landing` },
  add: { path: `/${forms}/add`, name: `${names}_add` },
  edit: { path: `/${forms}/edit/:id`, name: `${names}_edit` },
})

/** Returns places with the forms below the list, such as "/area_mstr/add". */
export const placesUnder = (list: string): MasterScreens['places'] => ({
  landing: { path: `/${list}`, name: list },
  add: { path: `/${list}/add`, name: `${list}_add` },
  edit: { path: `/${list}/edit/:id`, name: `${list}_edit` },
})

/** Returns places with the forms next to the list, such as "/pause_category_add". */
export const placesBeside = (
  list: string,
  add = `${list}_add`,
  edit = `${list}_edit`,
): MasterScreens['places'] => ({
  landing: { path: `/${list}`, name: list },
  add: { path: `/${add}`, name: add },
  edit: { path: `/${edit}/:id`, name: edit },
})
