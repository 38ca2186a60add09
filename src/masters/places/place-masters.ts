/*
 * Defines the masters for the places of a lift company, along with teams, cities and menu access.
 * Most go through liftMaster, which supplies the client, list address, routes and export, and lets
 * the entries given here replace them. The pickers tie the masters together: an area asks for
 * active branches, a location for active areas and a route for active locations. The quick-add
 * forms at the end come from the same definitions as the pages.
 */
import { $tenant } from '@/frame/requests/http'
import { alphaNuemericSpace } from '@/kit/fields/key-filters'
import { common_fn_distinct_array } from '@/kit/values/list-rows'
import { shownDate } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { path } from '@/kit/requests/path'
import { closing, column, date, form, pick, picks, shown, text } from '@/frame/masters/definition'
import type { Given } from '@/frame/masters/given'
import { quickAddForm } from '@/frame/masters/quick-add'
import { liftMaster } from '@/frame/masters/groups/lift-master'
import { nameMaster, unusedFields } from '@/frame/masters/groups/name-master'
import { STATES } from './states'
import { placeScreens } from './screens'

// The places where a lift company works. Branches have areas, areas have locations, routes connect these.

const dateColumn = (heading: string, field: string) => ({ ...column(heading, field), format: shownDate })

/**
 * Also spread into the Branch and Location pickers, so new wording here shows up there as well.
 */
const needed = { hint: '* required', required: 'Name is required' }

/**
 * Shared by the add and edit forms of an area.
 */
const areaFields = [
  text('name', 'Area Name', needed),
  picks('branch_id', 'Branch', {
    ...needed,
    from: ({ entity }) => path`branch_mstr?active=true&entity_id=${entity}`,
    empty: 'Add it under "Branches"',
  }),
  date('effective_from', 'Effective From'),
  date('effective_to', 'Effective To', {
    // An area without an end passes. With an end it needs a start no later than that end, and the
    // same day is allowed. The values are compared as text, which follows the calendar only while
    // dates are written year first: "2024-05-09" sorts before "2024-05-10".
    rule: (end, { effective_from: start }) =>
      !end || (Boolean(start) && end >= String(start)) || 'Please enter valid date',
  }),
]

const area = liftMaster({
  title: 'Area',
  one: 'area',
  table: 'area_mstr',
  activityFallback: true,
  ...placeScreens.area,
  // Replaces liftMaster's default address, which has no entity in it. For active records of entity
  // 3 this gives area_mstr?active=true&entity_id=3.
  list: (active, { entity }) => path`area_mstr?active=${active}&entity_id=${entity}`,
  columns: [
    column('Area Name', 'name'),
    dateColumn('Effective From', 'effective_from'),
    dateColumn('Effective To', 'effective_to'),
  ],
  add: form({
    heading: 'Add Area',
    fields: areaFields,
    buttons: ['Save', 'Cancel', 'Back'],
    checksFirst: true,
    check: ({ name }, { entity }) => path`validate_area/?name=${name}&entity_id=${entity}`,
    taken: 'Name is exists!',
    // The entity is a whole number here, because liftMaster wraps record to convert it. The
    // wrapper leaves check alone, which sees the entity as the session gave it.
    record: (values, { entity }) => ({ ...values, entity_id: entity }),
    report: closing('closearea'),
  }),
  edit: form({
    heading: 'Edit Area',
    fields: areaFields,
    buttons: ['Save', 'Cancel'],
    checksFirst: true,
    // Takes the id of the edited area along, so the server can tell it apart from other areas with
    // the name.
    check: ({ name }, { id, entity }) => path`validate_area_id/?name=${name}&id=${id}&entity_id=${entity}`,
    taken: 'Name is exists!',
    record: (values, { entity }) => ({ ...values, entity_id: entity }),
  }),
})

/**
 * The state picker keeps a state's code in loccode, and the location code below it merely displays
 * that value. The user can't type a code that disagrees with the state.
 */
const locationFields = [
  text('location', 'Location', { hint: '* required', required: 'Required field' }),
  pick('area_id', 'Area', {
    required: 'Required field',
    from: ({ entity }) => path`area_mstr?active=true&entity_id=${entity}`,
    empty: 'Add it under "Areas"',
  }),
  pick('loccode', 'State', { required: 'Required field', from: STATES, keeps: 'code' }),
  shown('Location Code', {
    hint: '* required',
    required: 'Required field',
    // Gives an empty text until a state is chosen, instead of the word "undefined".
    text: ({ loccode }) => String(loccode ?? ''),
  }),
]

const location = liftMaster({
  title: 'Location',
  one: 'location',
  table: 'location_mstr',
  ...placeScreens.location,
  columns: [column('Location', 'location'), column('Location Code', 'loccode')],
  add: form({
    heading: 'Add Location',
    fields: locationFields,
    buttons: ['add', 'Cancel'],
    check: ({ location }) => path`validate_location/?location=${location}`,
    taken: 'Name is exists!',
    // Lists the body's keys one by one, so a field added to the form isn't sent until it is named
    // here too. A new location starts active and without a branch.
    record: ({ location, area_id, loccode }, { entity }) => ({
      active: true,
      branch_id: null,
      location: location.trim(),
      loccode,
      entity_id: entity,
      area_id,
    }),
    report: closing('closelocation'),
  }),
  edit: form({
    heading: 'Edit Location',
    fields: locationFields,
    buttons: ['update', 'Cancel'],
    // Uses the same address as the add form; the added id is what marks the request as one about
    // an existing location.
    check: ({ location }, { id }) => path`validate_location/?location=${location}&id=${id}`,
    taken: 'Name is exists!',
    // The form doesn't show the branch, so it is sent back as it was loaded; otherwise the body
    // would lack it. The entity isn't part of a change.
    record: ({ location, area_id, loccode }, { loaded }) => ({
      active: true,
      branch_id: loaded.branch_id,
      location: location.trim(),
      loccode,
      area_id,
    }),
  }),
})

const routeFields = [
  text('routeno', 'Route Name', needed),
  picks('location_id', 'Location', {
    ...needed,
    from: () => 'location_mstr?active=true',
    shows: 'location',
    empty: 'Add it under "Locations"',
  }),
  date('effective_from', 'Effective From'),
]

/** Returns the names of a route's locations. Those no longer offered keep the name saved with the route. */
export function locationNames(chosen: readonly Id[], { entries, loaded }: Pick<Given, 'entries' | 'loaded'>) {
  // Keys are texts, so that an id of 7 and one of "7" meet in the same entry.
  const names = new Map<string, unknown>()
  // Saved ids and names are paired by position: [7, 1] with "Okhla,Old Saket" makes 7 Okhla and 1
  // Old Saket. Both must therefore be saved in the same order.
  const formerNames = String(loaded.location_name ?? '').split(',')
  ;((loaded.location_id as Id[] | null) ?? []).forEach((id, place) =>
    names.set(String(id), formerNames[place]),
  )
  // Must run after the saved names, because the later entry wins: if location 1 is now offered as
  // Saket, that replaces Old Saket. If the list couldn't be read, the saved names remain.
  for (const { id, location } of entries.location_id ?? []) names.set(String(id), location)
  // Follows the order of choice, not that of the offered list. An id without a name leaves an
  // empty place, so later names keep their positions: [1, 9, 2] gives "Saket,,Dwarka" when 9 is
  // unknown.
  return chosen.map((id) => names.get(String(id)) ?? '').join(',')
}

const route = liftMaster({
  title: 'Route',
  one: 'route',
  table: 'route_mstr',
  ...placeScreens.route,
  columns: [
    column('Route Name', 'routeno'),
    column('Location', 'location_name'),
    dateColumn('Effective From', 'effective_from'),
  ],
  // The server sends a route once for each of its locations.
  rows: (read) => common_fn_distinct_array(read, ['id']),
  moreAdds: [{ text: 'Group routes', path: '/route_mstr/group' }],
  add: form({
    heading: 'Add Route',
    fields: routeFields,
    buttons: ['Save', 'Cancel', 'Back'],
    checksFirst: true,
    check: ({ routeno }) => path`validate_route/?route_name=${routeno}`,
    taken: 'Name is exists!',
    // A route stores the names of its locations beside their ids, so they are worked out at each
    // save. On an add form nothing is loaded, and the names come from the picker's entries alone.
    record: (values, given) => ({
      ...values,
      location_name: locationNames(values.location_id, given),
      official_mobile: null,
      entity: given.entity,
    }),
    report: closing('closeroute'),
  }),
  edit: form({
    heading: 'Edit Route',
    fields: routeFields,
    buttons: ['Save', 'Cancel'],
    checksFirst: true,
    check: ({ routeno }, { id }) => path`validate_route/?route_name=${routeno}&id=${id}`,
    taken: 'Name is exists!',
    // An empty text turns into undefined, and JSON leaves such a key out of the body. An empty
    // string would be sent as a new value.
    record: (values, given) => ({
      ...values,
      // If the loaded route does not include its locations, their names also stay unchanged.
      location_name: locationNames(values.location_id, given) || undefined,
    }),
  }),
})

const teamFields = [
  text('team_name', 'Team Name', {
    hint: '* required',
    required: 'name is required',
    keys: alphaNuemericSpace,
  }),
  pick('department_id', 'Department', {
    hint: '* required',
    required: 'name is required',
    from: ({ entity }) => path`department?active=true&entity_id=${entity}`,
  }),
]

const team = liftMaster({
  title: 'Team',
  one: 'team',
  table: 'team',
  ...placeScreens.team,
  columns: [column('Team Name', 'team_name'), column('Department', 'department_name')],
  inactiveColumns: [column('team_name', 'team_name'), column('Department', 'department_name')],
  add: form({
    heading: 'Add Team',
    fields: teamFields,
    buttons: ['Save', 'Cancel'],
    checksFirst: true,
    check: ({ team_name }) => path`validate_team/?team_name=${team_name}`,
    taken: 'Name is exists!',
    // Spaces around the name are removed for saving, while the check above sends the name as
    // typed.
    record: ({ team_name, department_id }, { entity }) => ({
      team_name: team_name.trim(),
      department_id,
      entity_id: entity,
    }),
    report: closing('closeteam'),
  }),
  edit: form({
    heading: 'Edit Team',
    fields: teamFields,
    buttons: ['Save', 'Cancel'],
    checksFirst: true,
    check: ({ team_name }, { id }) => path`validate_team/?team_name=${team_name}&id=${id}`,
    taken: 'Name is exists!',
    // A change sends the name and department but no entity, which is set when the team is added.
    record: ({ team_name, department_id }) => ({ team_name: team_name.trim(), department_id }),
  }),
})

/**
 * Goes through nameMaster, which takes the field, its label and the address of the check in place
 * of two form definitions.
 */
const city = nameMaster({
  title: 'City',
  table: 'city_mstr',
  ...placeScreens.city,
  field: 'cityname',
  label: 'City Name',
  required: 'City Name is required',
  check: 'validate_city/',
  unused: unusedFields('cids'),
})

const menuAccessFields = [
  text('menuname', 'Menu Name', { hint: '* required', required: 'Menu Name is required' }),
  text('menutype', 'Menu Type'),
]

/**
 * The tenant client replaces liftMaster's default one, which works because a member's entries are
 * spread after the defaults.
 */
const menuAccess = liftMaster({
  title: 'Menu Access',
  one: 'menu access',
  table: 'menu_access_mstr',
  client: $tenant,
  ...placeScreens.menuAccess,
  columns: [column('Menu Name', 'menuname'), column('Menu Type', 'menutype')],
  add: form({
    heading: 'Add Menu Access',
    fields: menuAccessFields,
    // The order matters: a field called active in the values would override true, while the entity
    // comes last and can't be overridden by a field.
    record: (values, { entity }) => ({ active: true, ...values, entity }),
  }),
  edit: form({
    heading: 'Edit Menu Access',
    fields: menuAccessFields,
    record: (values) => ({ active: true, ...values }),
  }),
})

/**
 * The key of a master here is what importers look it up by; the quick-add forms are exported
 * separately.
 */
export const placeMasters = { area, location, route, team, city, menuAccess }

export const AreaAdd = quickAddForm(area)
export const LocationAdd = quickAddForm(location)
export const RouteAdd = quickAddForm(route)
export const TeamAdd = quickAddForm(team)
