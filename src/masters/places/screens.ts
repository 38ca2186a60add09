import { placesUnder } from '@/frame/masters/groups/places'

/** The paths of the masters for places, and the rights that open them. */
export const placeScreens = {
  area: { code: 'SCN_FMS_AREA', places: placesUnder('area_mstr') },
  location: { code: 'SCN_FMS_LOCATION', places: placesUnder('location_mstr') },
  route: { code: 'SCN_FMS_ROUTE', places: placesUnder('route_mstr') },
  team: { code: 'SCN_FMS_TEAM', places: placesUnder('team') },
  city: { code: 'SCN_FMS_CITY', places: placesUnder('city_mstr') },
  menuAccess: { code: 'SCN_FMS_MENU_ACCESS', places: placesUnder('menu_access_mstr') },
}
