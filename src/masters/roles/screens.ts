/*
 * Keeps the screen code and places apart, so the routes need not load the role definition.
 */
import { organisationPlaces } from '@/frame/masters/groups/places'

export const roleScreens = { code: 'SCN_ROLE', places: organisationPlaces('role') }
