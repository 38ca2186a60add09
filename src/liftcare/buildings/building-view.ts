/*
 * Loads a single building for its own page and translates it for the code that edits and displays
 * it. The response names many fields differently from the form, so `storedIn` maps them back
 * before they are compared or saved. Its result has neither customer nor building name, which is
 * why `updateOf` sends neither for such a building. Contacts take a separate path: they are
 * completed with the building's id for editing, or turned into labelled texts for display.
 */
import { $api } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { readTimeStamp } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import type { Block, StoredBuilding } from './building'
import type { Contact } from './contact'

/** A building as the server sends it for its own page. Some fields have other names than elsewhere. */
export interface BuildingView {
  id: Id
  /**
   * For display only: `storedIn` does not pass it on.
   */
  buildingname: string
  cust_code_name: string
  build_name_code: string
  ownedby: string | null
  /**
   * Saved as `type_of_building`. The area, country, state and city below are renamed in the same
   * way.
   */
  build_type_id: Id | null
  no_of_building: number | string | null
  plotno: string | null
  streetsector: string | null
  landmark: string | null
  build_area_id: Id | null
  country_code: string | null
  build_country: string | null
  build_state_id: Id | null
  build_state: string | null
  build_city_id: Id | null
  build_city: string | null
  pincode: string | null
  nearest_building: string | null
  liftcode: string | null
  distance: number | string | null
  /**
   * Missing and null differ: null is passed on when saving, while a missing list stays out of the
   * stored building.
   */
  building_blocks?: Block[] | null
  /**
   * An array in every result of `getBuildingViewData`, even if the server sends null or nothing.
   */
  contacts: (Omit<Contact, 'building'> & { designation_name: string | null })[]
}

export async function getBuildingViewData(id: Id): Promise<BuildingView> {
  // The first `data` is the body of the response, the second a field within that body.
  const { data } = await $api.get<{ data: BuildingView }>(path`get_building_view_data/${id}`)
  return { ...data.data, contacts: data.data.contacts ?? [] }
}

/** Returns the building with the field names under which it is saved. */
export const storedIn = (view: BuildingView): StoredBuilding =>
  ({
    id: view.id,
    ownedby: view.ownedby,
    type_of_building: view.build_type_id,
    no_of_building: view.no_of_building,
    plotno: view.plotno,
    streetsector: view.streetsector,
    landmark: view.landmark,
    area_id: view.build_area_id,
    pincode: view.pincode,
    country: view.country_code,
    country_name: view.build_country,
    state: view.build_state_id,
    state_name: view.build_state,
    city: view.build_city_id,
    city_name: view.build_city,
    nearest_building: view.nearest_building,
    liftcode: view.liftcode,
    distance: view.distance,
    // If the server did not send the blocks, they are not saved either.
    ...(view.building_blocks !== undefined && { building_blocks: view.building_blocks }),
  }) as StoredBuilding

/**
 * The nested contacts are typed without their building, so each one gets the id of the building it
 * was read from.
 */
export const contactsIn = ({ id, contacts }: BuildingView): Contact[] =>
  contacts.map((contact) => ({ ...contact, building_id: id }))

/** Returns the facts shown for a contact. */
export const contactFacts = (
  contact: BuildingView['contacts'][number],
  { buildingname }: Pick<BuildingView, 'buildingname'>,
) => [
  { label: 'Building Name :', text: buildingname },
  { label: 'Contact Name :', text: contact.name },
  { label: 'Designation :', text: contact.designation_name },
  { label: 'Contact Number :', text: contact.contact },
  { label: 'Email :', text: contact.email },
  { label: 'Periodfrom :', text: longDate(contact.periodfrom) },
  { label: 'Periodto :', text: longDate(contact.periodto) },
  { label: 'Primary Contact :', text: contact.primary_contact ? 'yes' : 'no' },
]
/**
 * Turns '2026-01-01 00:00:00' into '01-Jan-2026', and a date that cannot be read into undefined.
 * It may stand below `contactFacts` because it is first used when that function is called, after
 * the module has loaded.
 */
const longDate = (stored: string | null) => readTimeStamp(stored)?.format('DD-MMM-YYYY')
