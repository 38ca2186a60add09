import type { RouteLocation } from 'vue-router'
import { path } from '@/kit/requests/path'
import { toId, type Id } from '@/kit/values/ids'
import { isOwnersScreen, mayOnScreen } from '../session/rights'
import { screen, type ScreenAccess, type ScreenRoute } from '../routing/screen-route'
import type { RightName } from '../session/session'
import type { MasterDefinition } from './definition'
import type { FormPlace, MasterScreens, Place } from './master-screens'

/** Returns the address of the page that adds a record. */
export const addAddress = ({ add, form }: MasterScreens['places']) =>
  add?.path ?? (form && formAddress(form, 'Add'))

/** Returns the address of the page that edits this record. */
export const editAddress = ({ edit, form }: MasterScreens['places'], id: Id) =>
  edit?.path.replace(':id', path`${id}`) ?? (form && formAddress(form, 'Edit', id))

export const formAddress = (form: FormPlace, status: 'Add' | 'Edit' | 'View', id?: Id) =>
  form.path + path`?${form.id}=${id}&typ_of_status=${status}`

/** Returns the properties of a form page: the id in its query, if any, and whether it can only be viewed. */
export const formProps =
  (code: string, form: FormPlace) =>
  ({ fullPath, query }: RouteLocation) => {
    const found = Number(toId(query[form.id]))
    const id = found > 0 ? String(found) : undefined
    const may = mayOnScreen(code, id ? 'edit_screen' : 'add_screen')
    return { id, key: fullPath, readonly: !may || query.typ_of_status === 'View' }
  }

const landing = () => import('./MasterLanding.vue')
const form = () => import('./MasterForm.vue')

/** Returns the routes of several masters. Opening one of their screens loads all their definitions. */
export const mastersRoutes = <Name extends string>(
  masters: Record<Name, MasterScreens>,
  definitions: () => Promise<Record<NoInfer<Name>, MasterDefinition>>,
): ScreenRoute[] =>
  (Object.keys(masters) as Name[]).flatMap((name) =>
    masterRoutes(masters[name], async () => (await definitions())[name]),
  )

/** Returns the routes of a master: its list, and the pages that add and edit records. */
export function masterRoutes(
  { code, unasked, places }: Omit<MasterScreens, 'places'> & { places: Partial<MasterScreens['places']> },
  definition: () => Promise<MasterDefinition>,
): ScreenRoute[] {
  const page = (
    place: Place | undefined,
    page_type: RightName,
    component: () => Promise<unknown>,
    props?: (address: RouteLocation) => Record<string, unknown>,
  ) => (place ? [masterScreen(place, accessTo(code, page_type), component, definition, props)] : [])
  return [
    ...page(places.landing, 'landing', landing),
    ...page(places.add, 'add_screen', form),
    ...page(places.edit, unasked?.includes('edit_screen') ? 'landing' : 'edit_screen', form),
    ...page(places.form, 'landing', form, places.form && formProps(code, places.form)),
  ]
}

/**
 * All users of the platform owner can open the owner's screens. Their rights decide what they can do there.
 */
const accessTo = (page_code: string, page_type: RightName): ScreenAccess =>
  isOwnersScreen(page_code) ? { iscommontoshow: true } : { page_code, page_type }

function masterScreen(
  { path, name }: Place,
  access: ScreenAccess,
  component: () => Promise<unknown>,
  definition: () => Promise<MasterDefinition>,
  props = ({ params }: RouteLocation): Record<string, unknown> => params,
) {
  let master: MasterDefinition
  async function load() {
    const [loaded, defined] = await Promise.all([component(), definition()])
    master = defined
    return loaded
  }
  return screen(path, name, load, access, (address) => ({ master, ...props(address) }))
}
