import type { MasterScreens } from '../master-screens'

/** The addresses and route names of the three screens; the forms and the names of some have a stem of their own. */
export const organisationPlaces = (
  list: string,
  { forms = list, names = list }: { forms?: string; names?: string } = {},
): MasterScreens['places'] => ({
  landing: { path: `/${list}`, name: `${names}_landing` },
  add: { path: `/${forms}/add`, name: `${names}_add` },
  edit: { path: `/${forms}/edit/:id`, name: `${names}_edit` },
})

/** The forms lie under the list: "/area_mstr/add". */
export const placesUnder = (list: string): MasterScreens['places'] => ({
  landing: { path: `/${list}`, name: list },
  add: { path: `/${list}/add`, name: `${list}_add` },
  edit: { path: `/${list}/edit/:id`, name: `${list}_edit` },
})

/** The forms lie beside the list: "/pause_category_add". */
export const placesBeside = (
  list: string,
  add = `${list}_add`,
  edit = `${list}_edit`,
): MasterScreens['places'] => ({
  landing: { path: `/${list}`, name: list },
  add: { path: `/${add}`, name: add },
  edit: { path: `/${edit}/:id`, name: edit },
})
