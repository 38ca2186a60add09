/*
 * Supplies what the item form needs in order to work for materials. The result of readLabels, the
 * pick lists of useMaterialLists and a function for purchase order steps go into materialMode,
 * which returns the ItemMode that the form follows. Whether the tenant has its own labels decides
 * how names are built, whether a material is saved and whether there are tabs below the item. The
 * approval levels come with the pick lists at first and are requested again for later calls.
 */
import { withoutLeavers } from '@/approvals/leavers'
import { $api } from '@/frame/requests/http'
import { useLookups } from '@/frame/requests/lookups'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { global_push_toast } from '@/kit/messages/toast'
import type { Step } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { sameId, type Id } from '@/kit/values/ids'
import { materialApprovalRows, type ItemLevel } from '../approval'
import { signedIn } from '../creator'
import { itemName, sizedName } from '../item-name'
import { itemBody, type ItemFields } from './item'
import { LABELS, type Labels } from './labels'
import { all, type ItemMode } from './modes'
import { SpareCategoryAdd, SpareGroupAdd } from './quick-adds'
import type { ItemLevels, LevelLists } from './use-levels'

/**
 * Overwriting keys keeps their places from LABELS. readLabels relies on this, because it assigns
 * the tenant's names by place.
 */
const DEFAULTS: Labels = { ...LABELS, colors: 'Part No', material: 'Material' }

/**
 * Loads the tenant's labels for the fields. A tenant with its own labels uses the field "Material", but none
 * of the tabs below the item.
 */
export async function readLabels(): Promise<{ labels: Labels; isConfigured: boolean }> {
  try {
    const rows = await rowsOrNone<{ field_order: number | string; field_display_name: string }>(
      $api.get('item_field_config?active=true'),
    )
    if (!rows.length) return { labels: { ...DEFAULTS, material: '' }, isConfigured: false }
    // field_order may be text, and as text "10" would sort before "2", hence Number.
    const names = rows
      .sort((one, other) => Number(one.field_order) - Number(other.field_order))
      .map((row) => row.field_display_name)
    // The first name goes to division, the second to section, and so on. Fields beyond the last
    // name keep their default, so two names leave the other eleven labels unchanged.
    const labels = Object.entries(DEFAULTS).map(([field, label], place) => [field, names[place] ?? label])
    return { labels: Object.fromEntries(labels) as Labels, isConfigured: true }
  } catch (error) {
    // A failure is only logged, so the form still opens, with the default labels and its tabs.
    logFailure('Labels of items', error)
    return { labels: DEFAULTS, isConfigured: false }
  }
}

interface MaterialRow {
  id: Id
  matcode: string
}
export interface NamedItem {
  id: Id
  name: string
}

const CODED = ['id', 'name', 'code']

/**
 * Shared by the request of the pick lists and by the later requests of levelReader, so both return
 * rows with the same columns.
 */
const LEVELS = {
  table: 'approval_list',
  columns: [
    'id',
    'active',
    'condition_apply',
    'effective_from',
    'effective_to',
    'transaction_type',
    'users_id',
  ],
  where: { setting_type: 'NonMonetaryLevel', transaction_type: 'ItemMaster' },
}

/** Loads the pick lists of a material, nearly all of them in one request. */
export function useMaterialLists() {
  // Only approved items are offered as a source to copy.
  const { lists, read } = useLookups({
    division_Dataset: { table: 'spare_group_master', columns: ['id', 'group_name', 'code'] },
    section_Dataset: { table: 'spare_parts_master', columns: ['id', 'spare_parts_name', 'code'] },
    item_category_Dataset: { table: 'item_category', columns: CODED },
    copy_item_Dataset: { table: 'item', columns: ['id', 'name'], where: { approved_status: 'Approved' } },
    item_type_Dataset: { table: 'item_type', columns: CODED },
    item_classification_Dataset: { table: 'item_classification', columns: CODED },
    item_code_setting_Dataset: {
      table: 'item_code_setting',
      columns: [
        'id',
        'active',
        'created_by',
        'fifth_part',
        'first_part',
        'fourth_part',
        'overall_part',
        'second_part',
        'third_part',
        'updated_by',
        'refresh_prefix',
        'digit_prefix',
      ],
    },
    non_monetary_lvl_dataset: LEVELS,
  })
  // The cast is unchecked: Row has to match the columns requested above for that name.
  const list = <Row>(name: string) => lists[name] as unknown as ListedRows<Row>
  // The promise of this one request is passed on, so that levelReader can wait for it instead of
  // asking again. The materials are a separate list.
  return { list, reading: read(), materials: all<MaterialRow>('material_mstr') }
}

type MaterialLists = ReturnType<typeof useMaterialLists>

/**
 * The table calls the column users_id, while ItemLevel expects user_ids. readLevels renames it.
 */
type StoredLevel = Omit<ItemLevel, 'user_ids'> & { users_id: Id[]; effective_to?: string | null }

/**
 * Returns a function that loads the approval levels in force, sorted by id. The first call waits for the
 * request of the pick lists, which includes them.
 */
function levelReader({ list, reading }: MaterialLists) {
  // This only prepares a second lookup. Its request is not sent until readLevels is called for the
  // second time.
  const { lists, read } = useLookups({ non_monetary_lvl_dataset: LEVELS })
  let asked = { levels: list<StoredLevel>('non_monetary_lvl_dataset'), read: () => reading }

  return async function readLevels(): Promise<ItemLevel[]> {
    const { levels, read: readNow } = asked
    // Replaced before the wait, so a second call that starts during the first already makes its
    // own request. Later calls thus see levels that changed while the form was open.
    asked = { levels: lists.non_monetary_lvl_dataset as unknown as ListedRows<StoredLevel>, read }
    await readNow()
    // An unread list must not pass for an empty one: without levels there could be no approval
    // rows, and openApproval would send nothing yet report success. A list that was read and is
    // empty is allowed.
    if (levels.failed || levels.count === undefined) throw new Error('The approval levels could not be read')
    // A level with an end date is left out. Since filter returns a new array, sorting does not
    // reorder the shared list.
    const inForce = levels.rows
      .filter(({ effective_to }) => !effective_to)
      .sort((one, other) => Number(one.id) - Number(other.id))
      .map(({ users_id, ...level }) => ({ ...level, user_ids: users_id }))
    return withoutLeavers(inForce)
  }
}

/** The mode for new materials, whose names are built from other fields. */
export function materialMode(
  { labels, isConfigured }: Awaited<ReturnType<typeof readLabels>>,
  lists: MaterialLists,
  orderLines: (item: () => { id: Id; name: string | null }) => Step[],
): ItemMode {
  // Gives undefined if no row matches, for instance while the list is still loading.
  const nameIn = (rows: readonly { id: Id; name?: string }[], id: Id | null) =>
    rows.find((row) => sameId(row.id, id))?.name
  const nameOf = ({ brand, colors, packaging_unit, ...item }: ItemFields, levels: ItemLevels) => {
    // Tenants without their own labels get names such as "Ashoka/P-9/Box of 10/Cabin".
    if (!isConfigured)
      return itemName({
        brand,
        colors,
        packaging_unit,
        category: nameIn(levels.categories.rows, item.item_category_id),
      })
    const material = lists.materials.rows.find(({ id }) => sameId(id, item.material_id))?.matcode
    // Other tenants get names such as "D12 Single M-100", from brand "12", type "Single" and the
    // material's matcode.
    return sizedName({ brand, colors, type: nameIn(levels.types.rows, item.item_type_id), material })
  }

  return {
    labels,
    // All of these except the HS codes come from the request already sent by useMaterialLists.
    lists: (): LevelLists => ({
      divisions: lists.list('division_Dataset'),
      sections: lists.list('section_Dataset'),
      categories: lists.list('item_category_Dataset'),
      types: lists.list('item_type_Dataset'),
      classifications: lists.list('item_classification_Dataset'),
      hsCodes: all('hs_code'),
      settings: lists.list('item_code_setting_Dataset'),
    }),
    forms: { division: SpareGroupAdd, section: SpareCategoryAdd },
    nameOf,
    readLevels: levelReader(lists),
    async openApproval(levels, id) {
      // There may be no rows to send. The message appears either way, because this mode has no
      // `stored` text to announce the save.
      const approval_process = materialApprovalRows(levels, id, signedIn())
      if (approval_process.length)
        await $api.post('approval_process__multiple_insert', { approval_process, item_mstrs_id: id })
      global_push_toast('success', 'Item Saved Successfully')
    },
    // Adds the fields that itemBody leaves out. The picture's fields must come after it to
    // override its values: they become undefined, which JSON omits, whereas null would be sent.
    body: ({ image_name, image_url, ...item }) => ({
      ...itemBody({ ...item, image_name, image_url }),
      // Without a picture, its fields are not sent.
      ...(image_url ? {} : { image_name: undefined, image_url: undefined }),
      bar_code: item.bar_code,
      copy_item_id: item.copy_item_id,
      package_flag: item.package_flag,
      ...(isConfigured && { material_id: item.material_id }),
      ...(isConfigured && item.material_item_id && { material_item_id: item.material_item_id }),
    }),
    // Approval comes first here, whereas for other items it follows the rows. The order lines add
    // a step only if the form was opened for an uploaded order.
    follow: ({ rows, approval }, item) => [...approval, ...orderLines(item), ...rows],
    parts: isConfigured ? null : { bom: true },
  }
}
