import { screen, type ScreenRoute } from '../screen-route'
import type { RightName } from '../session'
import type { MasterDefinition } from './definition'

interface Place {
  path: string
  /** The name of the route. */
  name: string
}

/** What has to be known of a master before one of its screens is opened; its definition repeats it. */
export interface MasterScreens {
  /** Screen code; the actions and the routes follow its rights. */
  code: string
  places: { landing: Place; add?: Place; edit?: Place }
}

const landing = () => import('./MasterLanding.vue')
const form = () => import('./MasterForm.vue')

/** The screens of masters that are defined together; their definitions are loaded with the first of them. */
export const mastersRoutes = <Name extends string>(
  masters: Record<Name, MasterScreens>,
  definitions: () => Promise<Record<NoInfer<Name>, MasterDefinition>>,
): ScreenRoute[] =>
  (Object.keys(masters) as Name[]).flatMap((name) =>
    masterRoutes(masters[name], async () => (await definitions())[name]),
  )

/** The screens of a master at these places: its list, and the pages that add and edit its records. */
export function masterRoutes(
  { code, places }: { code: string; places: Partial<MasterScreens['places']> },
  definition: () => Promise<MasterDefinition>,
): ScreenRoute[] {
  const page = (place: Place | undefined, page_type: RightName, component: () => Promise<unknown>) =>
    place ? [masterScreen(place, { page_code: code, page_type }, component, definition)] : []
  return [
    ...page(places.landing, 'landing', landing),
    ...page(places.add, 'add_screen', form),
    ...page(places.edit, 'edit_screen', form),
  ]
}

function masterScreen(
  { path, name }: Place,
  access: { page_code: string; page_type: RightName },
  component: () => Promise<unknown>,
  definition: () => Promise<MasterDefinition>,
) {
  let master: MasterDefinition
  async function load() {
    const [loaded, defined] = await Promise.all([component(), definition()])
    master = defined
    return loaded
  }
  return screen(path, name, load, access, ({ params }) => ({ master, ...params }))
}
