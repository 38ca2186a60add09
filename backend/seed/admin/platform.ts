/*
 * Sets up what exists before any tenant's own data: products, shared lists, screens, pictures, the
 * library, the owner's users, partners and four clients. The order in seedPlatform matters, as the
 * library picks from the industries and admin_masters rows, and the common users get rights on
 * screens that must already be stored. Each client comes back with its id and the ids of its
 * entities, so that a caller can fill them with data.
 */
import type { Records } from '../../engine/records'
import { words } from '../../engine/values'
import { storeFile } from '../../mechanisms/files'
import { RIGHTS } from '../../session/rights'
import { modules } from '../catalogue'
import { seedLibrary } from './library'
import { seedUser } from '../people/people'
import { drawPicture } from '../pictures'
import { adder, addNames } from '../rows'

const PRODUCTS = {
  MIROVANE_CHCK: 'Checklists',
  MIROVANE_TKT: 'Help desk',
  MIROVANE_PMS: 'Performance',
  MIROVANE_FMS: 'Lift care',
  MIROVANE_ANALYTICS: 'Analytics',
}

/** Pictures for templates. */
const IMAGES = {
  'lift.png': drawPicture(
    [29, 95, 209],
    (x, y) => Math.abs(x) < 0.5 && Math.abs(y) < 0.8 && Math.abs(x) > 0.06,
  ),
  'checks.png': drawPicture(
    [30, 142, 78],
    (x, y) => Math.abs(x) < 0.7 && Math.abs(y - (x < -0.2 ? x + 0.6 : 0.2 - x)) < 0.14,
  ),
  'people.png': drawPicture(
    [14, 124, 134],
    (x, y) => Math.hypot(x, y + 0.4) < 0.3 || Math.hypot(x, y - 0.8) < 0.6,
  ),
}

/** Adds what all tenants share, the tenants themselves and the platform's users. */
export function seedPlatform(records: Records) {
  const add = adder(records)

  // The ids that come back are given to every client below, so each tenant has all products.
  const products = add(
    'product',
    Object.entries(PRODUCTS).map(([code, name]) => ({ code, name })),
  )
  addNames(records, {
    industry: 'Lifts and escalators, Jewellery, Hospitality, Healthcare',
    assets: 'Logo, Letterhead, Signature',
    process: 'Preventive maintenance, Customer onboarding, Month end closing',
    kpiroles: 'Service head, Sales head, Accounts head',
  })
  add('tbl_tkt_service', [
    { name: 'IT support', description: 'Computers, accounts and networks' },
    { name: 'Facilities', description: 'Rooms, power and housekeeping' },
    { name: 'Human resources', description: 'Leave, payroll and letters' },
  ])
  add('features', [
    { name: 'Create case instances', code: 'CREATE_INS' },
    { name: 'Export lists', code: 'EXPORT' },
  ])
  // Gives two entries per type, for example "Senior designation" and "General designation". The
  // library picks them by position 0 or 1, so their number and order matter.
  for (const type of ['Designation', 'Department', 'Function']) {
    add('admin_masters', [
      { type, name: `${type === 'Function' ? 'Service' : 'Senior'} ${type.toLowerCase()}` },
      { type, name: `General ${type.toLowerCase()}` },
    ])
  }

  for (const [module_code, { name, screens }] of Object.entries(modules)) {
    const module = records.insert('modules_rights', { module_code, module_name: name })
    // A "?" at the end of a word marks a screen as proposed. It is removed from the code before
    // the code and the readable name are stored.
    add(
      'screen_rights',
      words(screens).map((word) => {
        const screen_code = word.replace('?', '')
        return {
          screen_code,
          screen_name: screenName(screen_code),
          modules_rights_id: module.id,
          proposed: word.endsWith('?'),
        }
      }),
    )
  }

  for (const [name, content] of Object.entries(IMAGES)) {
    // The image row refers to the upload by id, so the name that storeFile returns is looked up
    // among the uploads first.
    const file = records.where('uploads', { name: storeFile(records, { name, content }) })[0]?.id
    records.insert('image', { name, file })
  }
  seedLibrary(records)

  // Has to follow the loop over the modules, because it reads the screen_rights rows made there.
  seedCommonUsers(records)

  // Adds a client with its entities. More than one entity makes it a Group: Acme Lifts has two,
  // while Orchid Hotels with one and Dormant Works with none are Single.
  const client = (name: string, sub_domain: string, entities: string[], active = true) => {
    // Shared by the client and its entities, so both have the same country, currency, time zone
    // and financial year.
    const values = {
      country: 'IN',
      currency: 'INR',
      timezone: 'Asia/Kolkata(UTC +05:30)',
      financial_year: '01-04/31-03',
    }
    // The billing period is the calendar year of the seed's clock, unlike the financial year
    // above, which runs from April to March.
    const { id } = records.insert('clients', {
      name,
      person_name: name,
      email: `office@${sub_domain}.co`,
      sub_domain,
      place: sub_domain,
      industry: [1],
      product_ids: products,
      client_type: entities.length > 1 ? 'Group' : 'Single',
      noof_companies: entities.length,
      ...values,
      currency_type: '₹',
      frequency: 'Annual',
      bill_start_date: `${records.now.getFullYear()}-01-01`,
      bill_end_date: `${records.now.getFullYear()}-12-31`,
      active,
    })
    return {
      id,
      entities: add(
        'entities',
        entities.map((entity) => ({
          name: entity,
          email: `office@${sub_domain}.co`,
          client_id: id,
          ...values,
        })),
      ),
    }
  }
  const partner = { country: 'IN', currency: 'INR', timezone: 'Asia/Kolkata(UTC +05:30)', industry: [1] }
  // One partner is approved and the other is not, so both states are present.
  add('partners', [
    {
      name: 'Nadia Rao',
      email: 'nadia@northwind.co',
      contact: '9820011223',
      approval: true,
      ...partner,
      company_name: 'Northwind Advisors',
    },
    {
      name: 'Om Prakash',
      email: 'om@liftwise.co',
      contact: '9820044556',
      approval: false,
      ...partner,
      company_name: 'Liftwise',
    },
  ])

  // The properties are evaluated from top to bottom, so the clients are inserted in this order.
  // Changing it would change which client comes first in the table.
  return {
    acme: client('Acme Lifts', 'acme', ['North Plant', 'South Plant']),
    orchid: client('Orchid Hotels', 'orchid', ['Orchid Hotels']),
    dormant: client('Dormant Works', 'dormant', [], false),
    pellix: client('Pellix Jewels', 'pellix', ['Pellix Jewels']),
  }
}

/** Adds the platform owner, and a colleague who writes templates that the owner approves. */
function seedCommonUsers(records: Records) {
  const [owner, author] = adder(records)('usertypes', [
    { code: 'ADMIN', name: 'Platform owner' },
    { code: 'AUTHOR', name: 'Author of templates' },
  ])
  // Holds every right in RIGHTS as true, so a right added to that list reaches both user types
  // without a change here.
  const all = Object.fromEntries(RIGHTS.map((right) => [right, true]))
  for (const { id, screen_code } of records.all('screen_rights')) {
    const code = String(screen_code)
    // Only screens whose code starts with COMMON_ get a row. The owner receives all of these, the
    // author just those in OF_AUTHOR.
    if (!code.startsWith('COMMON_')) continue
    records.insert('common_rights', { user_types_id: owner, screen_rights_id: id, ...all })
    if (OF_AUTHOR.has(code))
      records.insert('common_rights', { user_types_id: author, screen_rights_id: id, ...all })
  }
  seedUser(records, { name: 'Platform Owner', email: 'owner@mirovane.co', user_types_id: owner })
  seedUser(records, { name: 'Tara Menon', email: 'tara@mirovane.co', user_types_id: author })
}

/**
 * Defined below its user, which works because seedCommonUsers reads it only when called, after the
 * module has loaded.
 */
const OF_AUTHOR = new Set(words('COMMON_SCN_LIBRARY COMMON_SCN_INDUSTRY COMMON_SCN_IMAGE'))

/** Turns "SCN_FMS_LIFT_MAKE" into "Lift make". */
function screenName(code: string): string {
  // Drops the prefix with either spelling, SCN_ or SCRN_, and a product part if there is one:
  // "COMMON_SCN_LIBRARY" becomes "Library". A code without such a prefix keeps all its words. The
  // local name hides the imported words function here.
  const words = code.replace(/^(COMMON_)?SCR?N_(FMS_|PMS_|CHCK_|TKT_)?/, '').replaceAll('_', ' ')
  return words.charAt(0) + words.slice(1).toLowerCase()
}
