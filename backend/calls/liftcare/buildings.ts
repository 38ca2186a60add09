/*
 * Answers the calls that read, add, change and delete buildings together with their blocks and
 * contacts, which sit in tables of their own. Plain reads are declared as lists, while the other
 * calls first fetch a row through visibleRow and then collect blocks and contacts by building_id.
 * Writes strip the blocks from the sent building, store the building first, because its id is
 * needed for the blocks, and answer with the row read back afterwards. The calls that move a lift
 * work with the names of a building and block instead of ids, and share namedPlace so that the
 * check and the assignment find the same place.
 */
import type { Call, Calls } from '../../engine/call'
import { present, presenter } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { visibleRow } from '../../engine/scope'
import type { Row, Rows } from '../../engine/table'
import { folded, isRecord, toId, toIds } from '../../engine/values'
import { holding, list } from '../../mechanisms/list'
import { inUserScope } from '../../mechanisms/user-scope'
import { addRow, changeRow, removeRow, storeOne } from '../../mechanisms/write'
import { findTable } from '../../tables'

const customers = findTable('customer_dtl')
const buildings = findTable('building')
const blocks = findTable('building_blocks')
const contacts = findTable('customercontact')

/** The fields of a building on its view page. "a=b" sends the field b under the name a. */
const VIEWED =
  `id buildingname ownedby no_of_building plotno streetsector landmark pincode nearest_building liftcode
  distance build_type_id=type_of_building build_area_id=area_id country_code=country build_country=country_name
  build_state_id=state build_state=state_name build_city_id=city build_city=city_name`
    .split(/\s+/)
    .map((word) => word.split('='))

const CONTACT = `name designation designation_name contact email periodfrom periodto primary_contact`.split(
  ' ',
)

/** The buildings of customers, with their blocks and contacts. */
export const buildingCalls: Calls = {
  'GET building_details': list('building', {
    by: `cust_code_id=customer_id cust_name_id=customer_id building_code_id=id buildingname_id=id block_wing_id=id
      customercontact_id=id`,
    where: { active: true },
    when: [inUserScope('building', 'customer_id.branch')],
    answers: `building_id building_code buildingname customer_id customername cust_code cust_branch_id area_id
      lift_count block_wing name`,
    names: {
      building_id: ({ id }) => id,
      cust_code: 'customer_id.cust_code',
      cust_branch_id: 'customer_id.branch.id',
      // Only an active value of exactly false leaves a lift out. Three lifts with true, no value
      // and false give a count of 2.
      lift_count: ({ id }, records) =>
        records.holding('lift', 'building_id', id).filter(({ active }) => active !== false).length,
      block_wing: ({ id }, records) =>
        records
          .holding('building_blocks', 'building_id', id)
          .map((block) => block.block_wing)
          .join(', '),
      // Several primary contacts are joined, as in "A, B", and a building without one gets an
      // empty text.
      name: ({ id }, records) =>
        records
          .holding('customercontact', 'building_id', id)
          .filter(({ primary_contact }) => primary_contact)
          .map((contact) => contact.name)
          .join(', '),
    },
    search: 'building_code buildingname customername cust_code',
  }),
  'GET get_building_name': list('building', {
    by: 'active',
    answers: 'buildingname',
    when: [holding('building_name_data', 'buildingname')],
  }),
  'GET get_building_bycustomer': list('building', {
    by: 'customer_id',
    where: { active: true },
    answers: 'buildingname area plotno streetsector landmark city_name pincode state_name country',
    names: { area: 'area_id.id' },
  }),
  'GET get_building_blocks': (call) => {
    // Only the id of the checked row is used, so the blocks below belong to a building that this
    // user can see.
    const { id } = visibleRow(call, buildings, call.query.one('building_id'))
    // The answer depends on building_id alone, whatever entity_id holds.
    call.query.passOver('entity_id')
    return {
      data: blocksOf(call.records, { id }).map((block) => ({
        id: block.id,
        block_wing: block.block_wing,
        lift_code: call.records.holding('lift', 'block_id', block.id).map(({ lift_code }) => lift_code),
      })),
    }
  },
  'GET get_customercontact_bybuilding': list('customercontact', {
    by: 'building_id',
    answers: 'name designation email periodfrom periodto',
    names: { designation: 'designation' },
  }),
  'GET get_building_view_data/:id': (call) => {
    // A word of VIEWED without an equals sign splits into one part, so the field falls back to the
    // name: pincode reads building.pincode, while build_city=city_name sends city_name as
    // build_city. A field without a value is sent as null, which keeps its key in the answer.
    const { records } = call
    const building = visibleRow(call, buildings, call.path.id)
    // The customer may be absent. The join below turns missing parts into empty texts, so
    // cust_code_name is then just "-".
    const customer = records.get('customer_dtl', building.customer_id)
    const viewedContact = presenter(records, contacts, CONTACT)
    return {
      data: {
        ...Object.fromEntries(VIEWED.map(([name = '', field = name]) => [name, building[field] ?? null])),
        cust_code_name: [customer?.cust_code, customer?.customername].join('-'),
        build_name_code: [building.buildingname, building.building_code].join('-'),
        building_blocks: blocksOf(records, building),
        contacts: records.holding('customercontact', 'building_id', building.id).map(viewedContact),
      },
    }
  },
  'GET building_and_contacts_bycustomer': (call) => {
    // The user's view of the customer decides here, and the buildings follow from customer_id. The
    // three added keys come after the spread, so they win over fields of the same name in the
    // building row.
    const { records } = call
    const customer = visibleRow(call, customers, call.query.one('customer_id'))
    return {
      data: records
        .holding('building', 'customer_id', customer.id)
        .map((building) => ({
          ...building,
          building_blocks: blocksOf(records, building),
          customer_dtl: present(records, customers, customer),
          contacts: contactsOf(call, building),
        })),
    }
  },
  'DELETE building_with_blocks/:id': (call) => {
    // Looking the row up first refuses a building that the user cannot see before anything is
    // removed.
    const { id } = visibleRow(call, buildings, call.path.id)
    removeRow(call, buildings, id)
    return { data: { id } }
  },
  'POST building': (call) => {
    // The default code contains the id, so it can only be set once the row exists.
    const { id, building_code } = addRow(call, buildings, withoutBlocks(call))
    // A code that was sent is kept, but a missing or empty one is replaced: building 37 gets
    // B-0037.
    call.records.update('building', id, { building_code: building_code || codeOf('B', id) })
    // The blocks are read from the body again, because withoutBlocks has taken them out of what
    // was stored. A body without a building object counts as having no blocks.
    const { building } = call.body
    storeBlocks(call, id, isRecord(building) ? building.building_blocks : [])
    return { status: 1, message: '', ...wholeBuilding(call, id) }
  },
  'PUT building_with_blocks/:id': (call) => {
    // Here the blocks arrive in two lists beside the building, not inside it. Any building_blocks
    // within the building are dropped by withoutBlocks and not stored.
    const { id } = changeRow(call, buildings, call.path.id, withoutBlocks(call))
    // Both lists take the same path, as storeBlocks tells nothing apart by list. One that is
    // missing is skipped.
    storeBlocks(call, id, call.body.blocks_update)
    storeBlocks(call, id, call.body.blocks_insrt)
    return { status: 1, message: '', ...wholeBuilding(call, id) }
  },

  'POST customercontact': (call) => {
    // The selection is not a field of a contact. Each selected building gets a contact row of its
    // own.
    const { selected_buildings, ...contact } = contactIn(call)
    const ids = toIds(selected_buildings)
    // This comes before the loop, so an empty selection stores nothing, and ids[0] below is sure
    // to exist.
    if (ids.length === 0) throw new Refusal(422, 'Choose a building.')
    for (const building_id of ids) addRow(call, contacts, { ...contact, building_id })
    return contactsAround(call, ids[0])
  },
  // The contact stays with its building if that is still selected, or else moves to the first selected one.
  // All others get a copy.
  'PUT customercontact/:id': (call) => {
    // For a contact of building 5, the selection 5 and 9 keeps it there and adds a copy to 9. The
    // selection 7 and 9 moves it to 7 and adds a copy to 9.
    const { selected_buildings, ...contact } = contactIn(call)
    const { building_id: own } = visibleRow(call, contacts, call.path.id)
    // A missing selection means that the buildings do not change, so the contact's own building
    // stands in for it.
    const ids = selected_buildings === undefined ? [Number(own)] : toIds(selected_buildings)
    // The last fallback covers an empty selection, which leaves the contact where it is.
    const stays = ids.includes(Number(own)) ? Number(own) : (ids[0] ?? Number(own))
    // The building_id comes after the spread, so the selection decides and not a building_id in
    // the sent contact.
    changeRow(call, contacts, call.path.id, { ...contact, building_id: stays })
    // The building that holds the changed contact is left out, or it would get the contact twice.
    for (const building_id of ids.filter((id) => id !== stays))
      addRow(call, contacts, { ...contact, building_id })
    return contactsAround(call, stays)
  },

  // A lift that moves to another customer needs a building and block of the same name there. These calls look
  // for them, and add what is missing.
  'GET check_customer_building': (call) => {
    // A block can only be found inside a found building, so testing the block first is enough to
    // know that both exist.
    const { building, block } = namedPlace(call, call.query.one('customer_id'), call.query)
    return { status: block ? 'entry_value' : building ? 'new_block' : 'new_building' }
  },
  'POST assign_building_and_block': (call) => {
    const { customer_id, building_name, block_name } = call.body
    // Wraps the body in an object with the same one method that a query has, so that namedPlace
    // can serve both calls.
    const names = { one: (key: string) => String(key === 'building_name' ? building_name : block_name) }
    // This runs before any write, because namedPlace also checks that the user can see the
    // customer.
    const place = namedPlace(call, customer_id, names)
    const building =
      place.building ??
      call.records.insert('building', { customer_id: toId(customer_id), buildingname: building_name })
    // A building inserted just now has no code yet, and an existing one may lack it too. A code
    // that is present stays.
    if (!building.building_code)
      call.records.update('building', building.id, { building_code: codeOf('B', building.id) })
    // blocksOf leaves out inactive blocks, so if the only block of this name is inactive, a new
    // one is added.
    const block = place.block ?? addRow(call, blocks, { building_id: building.id, block_wing: block_name })
    return { data: { customer_id: toId(customer_id), building_id: building.id, block_id: block.id } }
  },
}

/**
 * Pads the number to at least four digits and cuts nothing off: 7 gives B-0007 and 12345 gives
 * B-12345.
 */
export const codeOf = (letter: string, id: number) => `${letter}-${String(id).padStart(4, '0')}`

/**
 * A block without an active value counts as active, since only false excludes it. Anything with an
 * id will do as the building.
 */
export const blocksOf = (records: Rows, { id }: { id: number }) =>
  records.holding('building_blocks', 'building_id', id).filter(({ active }) => active !== false)

/**
 * Adds a short form of the building to each contact, so that a list over several buildings still
 * tells where each contact belongs.
 */
export const contactsOf = ({ records }: Call, building: Row) =>
  records
    .holding('customercontact', 'building_id', building.id)
    .map((contact) => ({
      ...present(records, contacts, contact),
      building: {
        id: building.id,
        building_code: building.building_code,
        buildingname: building.buildingname,
      },
    }))

/**
 * Drops a sent id, because the path names the contact to change and a copy must get an id of its
 * own. A body without a contact object gives an empty object.
 */
const contactIn = ({ body }: Call) => {
  const { id: _, ...contact } = isRecord(body.customercontact) ? body.customercontact : {}
  return contact
}

/** Returns all contacts of the customer to whom a building belongs. */
const contactsAround = (call: Call, building: unknown) => {
  // The answer spans the customer's other buildings as well, since one call can store contacts in
  // several of them.
  const { customer_id } = call.records.need('building', building)
  const own = call.records.holding('building', 'customer_id', customer_id)
  return { data: own.flatMap((one) => contactsOf(call, one)) }
}

/**
 * Reads the row again instead of using what was sent, so the answer includes a code that was set
 * after the insert. Call it after the blocks are stored, or they will be missing.
 */
const wholeBuilding = ({ records }: Call, id: number) => {
  const row = records.need('building', id)
  return { data: { ...row, building_blocks: blocksOf(records, row) } }
}

/** Returns the building as sent, without its blocks, which have their own table. */
function withoutBlocks({ body }: Call) {
  // A missing or malformed building becomes an empty object, so the write helpers still receive a
  // building key.
  const { building_blocks: _, ...building } = isRecord(body.building) ? body.building : {}
  return { building }
}

/** Adds blocks to a building, and changes those that have an id. A text stands for an empty list. */
function storeBlocks(call: Call, building_id: number, sent: unknown) {
  if (!Array.isArray(sent)) return
  // The building_id comes last, so a block that was sent with another building's id still lands in
  // this one. Entries that are not objects are skipped.
  for (const block of sent.filter(isRecord)) storeOne(call, blocks, { ...block, building_id })
}

/**
 * Finds a customer's building and block by name, comparing both sides in folded form. Either
 * result can be undefined, and there is no block without a building.
 */
function namedPlace(call: Call, customer: unknown, names: { one(key: string): string | undefined }) {
  const { id } = visibleRow(call, customers, customer)
  const named = call.records
    .holding('building', 'customer_id', id)
    .filter((row) => folded(row.buildingname) === folded(names.one('building_name')))
  const blockIn = (building: Row) =>
    blocksOf(call.records, building).find((row) => folded(row.block_wing) === folded(names.one('block_name')))
  // Several buildings may share a name, so one that has the block wins over the first. If only the
  // second "Rose" has block A, asking for Rose and A gives the second, and asking for Rose and C
  // gives the first without a block.
  const building = named.find(blockIn) ?? named[0]
  return { building, block: building && blockIn(building) }
}
