import { organisationPlaces } from '../groups/places'

export const roleScreens = { code: 'SCN_ROLE', places: organisationPlaces('role') }
