import { screen, type ScreenRoute } from '../screen-route'
import type { RightName } from '../session'
import type { MasterDefinition, Place } from './definition'

const landing = () => import('./MasterLanding.vue')
const form = () => import('./MasterForm.vue')

/** The screens of a master: its list, and the pages that add and edit its records. */
export function masterRoutes(master: MasterDefinition): ScreenRoute[] {
  const { places, add, edit } = master
  return [
    masterScreen(master, places.landing, 'landing', landing),
    ...(places.add && add ? [masterScreen(master, places.add, 'add_screen', form)] : []),
    ...(places.edit && edit ? [masterScreen(master, places.edit, 'edit_screen', form)] : []),
  ]
}

const masterScreen = (
  master: MasterDefinition,
  { path, name }: Place,
  page_type: RightName,
  component: () => Promise<unknown>,
) =>
  screen(path, name, component, { page_code: master.code, page_type }, ({ params }) => ({
    master,
    ...params,
  }))
