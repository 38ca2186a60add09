/*
 * Seeds 200 items whose category, type, class, brand and picture are picked by the item's number,
 * so every run gives the same mix. Approval levels, units and pictures are stored first, and items
 * already present are completed before new ones are added. Each new item gets its units and a
 * conversion. The ten newest are then passed to `sendToApprovers` with the decisions listed for
 * them.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { words } from '../../engine/values'
import { storeFile } from '../../mechanisms/files'
import { sendToApprovers } from '../approvals'
import { drawPicture } from '../pictures'
import { adder } from '../rows'

const COUNT = 200

/** The decisions on each of the newest items, in order. All older items are approved. */
const DECISIONS = ['', '', 'Approved', 'Hold', 'Hold', 'Reject', 'Hold Reopen', '', 'Approved', 'Reject']

const BRANDS = ['Ashoka', 'Bharati', 'Coronet', 'Dhruva', 'Everest']
/**
 * Each function tells whether a point belongs to the shape. The first holds for distances of 0.3
 * to 0.7 from the centre, which makes a ring, the second makes a flat bar and the third a diamond.
 */
const SHAPES = [
  drawPicture([29, 95, 209], (x, y) => Math.abs(Math.hypot(x, y) - 0.5) < 0.2),
  drawPicture([14, 124, 134], (x, y) => Math.abs(x) < 0.7 && Math.abs(y) < 0.22),
  drawPicture([183, 110, 0], (x, y) => Math.abs(x) + Math.abs(y) < 0.75),
]

/** Adds items with their pictures, units and approvals. */
export function seedItemRecords(records: Records) {
  const add = adder(records)
  const userOf = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]!.id
  const [asha, vikram] = [userOf('asha'), userOf('vikram')]
  const addedOn = (days: number) => {
    const moment = `${toDay(addDays(records.now, days))} 10:30:00`
    return { inserted_at: moment, created_date: moment }
  }
  // Vikram becomes level 1 and Asha level 2. The decisions at the end of the loop are signed by
  // Vikram.
  for (const [level, users_id] of [[vikram], [asha]].entries()) {
    const name = { transaction_type: 'ItemMaster', level: `Level ${level + 1}`, condition_apply: 'OR' }
    add('approval_list', [{ ...name, users_id, setting_type: 'NonMonetaryLevel' }])
  }

  const [piece, metre] = ['Number', 'Metre'].map((name) => records.where('uom', { name })[0]?.id)
  const [box] = add('uom', [{ name: 'BOX', code: '', entity_id: null }])
  // Categories without a section are left out, because the loop below needs the section's record
  // and its code.
  const categories = records.all('item_category').filter((category) => category.spare_parts_master_id)
  const types = records.all('item_type')
  const classes = records.all('item_classification')
  const [site] = records.where('ware_house', { typ_of_warehouse: 'SiteMaster' })
  // Spare parts with prices are items too, and get the fields that they lack.
  for (const { id, spare_parts_master_id } of records.all('item')) {
    // This has to run before the new items are added, as it would otherwise reset their dates and
    // status too. The date of 200 days ago makes these items older than the new ones, which start
    // at 199 days.
    const category = categories.find((one) => one.spare_parts_master_id === spare_parts_master_id)
    records.update('item', id, {
      item_category_id: category?.id,
      item_type_id: types[0]?.id,
      item_classification_id: classes[0]?.id,
      ...addedOn(-COUNT),
      approved_status: 'Approved',
    })
  }
  // The names run from 1 to 3 and must match the `image_url` of the items, which is built from the
  // remainder of the number: item 200 leaves 2 and shows picture 3.
  SHAPES.forEach((content, kind) => storeFile(records, { name: `item_sample_${kind + 1}.png`, content }))

  for (let number = 1; number <= COUNT; number++) {
    const category = categories[number % categories.length]!
    const division = records.need('spare_group_master', category.spare_group_master_id)
    const section = records.need('spare_parts_master', category.spare_parts_master_id)
    const type = types[number % types.length]!
    // The class changes with every third number while the type changes with each one, which mixes
    // the two: items 3, 4 and 5 share a class.
    const kind = classes[Math.floor(number / 3) % classes.length]!
    // The code describes the five levels and not the single item, so items with equal levels share
    // it. The P number and the bar code tell them apart.
    const code = [division, section, category, type, kind].map((level) => level.code).join('')
    const tax = records.where('hs_code', { item_category_id: category.id })[0]
    const brand = BRANDS[number % BRANDS.length]
    const made = {
      spare_group_master_id: division.id,
      spare_parts_master_id: section.id,
      item_category_id: category.id,
      item_type_id: type.id,
      item_classification_id: kind.id,
      ware_house_id: site?.id ?? null,
      hs_code_id: tax?.id ?? null,
      hs_code_desc: tax?.description ?? '',
      only_code: code,
      item_code: code,
      brand,
      colors: `P-${1000 + number}`,
      packaging_unit: number % 4 ? 'Piece' : 'Box of 10',
      name: `${brand}/P-${1000 + number}/${String(category.name)}`,
      bar_code: String(8_900_000_000_000 + number),
      vendor_bar_code: String(8_900_000_000_000 + number),
      image_name: `${String(category.name)}.png`,
      image_url: `item_sample_${(number % SHAPES.length) + 1}.png`,
      ltr_content_ratio: 1,
      is_content_ltr: false,
      package_flag: false,
      created_by: number % 2 ? vikram : asha,
      ...addedOn(number - COUNT),
      approved_status: 'Approved',
      approved_by: asha,
    }
    const [id] = add('item', [made]) as [number]
    // Every fifth item is sold by the metre. All are bought by the box, which converts to ten
    // selling units.
    const selling = number % 5 ? piece : metre
    add('item_uom', [
      { item_mstr_id: id, type: 'Counting UOM', uom_id: selling },
      { item_mstr_id: id, type: 'Selling UOM', uom_id: selling },
      { item_mstr_id: id, type: 'Purchase UOM', uom_id: box },
    ])
    add('item_uom_conversions', [{ item_mstr_id: id, from_uom_id: box, to_uom_id: selling, factors: '10' }])

    // Lines the list up with the end of the count: item 191 reads place 0 and item 200 place 9.
    // Item 190 would read place -1, which is undefined, so it and all before it stay approved.
    const decisions = DECISIONS[number - COUNT + DECISIONS.length - 1]
    // Compares with undefined on purpose, since an empty entry must still go to the approvers,
    // only without a decision written down.
    if (decisions === undefined) continue
    // One entry can hold several decisions: "Hold Reopen" for item 197 gives two, signed in that
    // order.
    const signed = words(decisions).map((decision): [number, string] => [vikram, decision])
    sendToApprovers(records, 'ItemMaster', id, made.created_by, signed)
  }
}
