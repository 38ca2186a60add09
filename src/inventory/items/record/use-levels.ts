import { computed, reactive, ref, watch, type Ref } from 'vue'
import { $api } from '@/frame/requests/http'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import type { NeededRead } from '@/kit/requests/needed-read'
import { latestOnly } from '@/kit/requests/latest-only'
import { sameId, type Id } from '@/kit/values/ids'
import { isLitreSection, type CodeSetting } from '../levels'
import { useChoices } from './choices'
import type { ItemFields } from './item'
import { useItemCode } from './use-code'

export interface LevelRow {
  id: Id
  code?: string | null
  name?: string
}
export type Division = LevelRow & { group_name: string }
export type Section = LevelRow & { spare_parts_name: string }
export interface HsCode {
  id: Id
  name: string
  description: string | null
}

/** The lists that are offered when the form opens. */
export interface LevelLists {
  divisions: ListedRows<Division>
  sections: ListedRows<Section>
  categories: ListedRows<LevelRow>
  types: ListedRows<LevelRow>
  classifications: ListedRows<LevelRow>
  hsCodes: ListedRows<HsCode>
  /** The first one defines the order of the parts of an item code. */
  settings: ListedRows<CodeSetting>
}

const allOf =
  <Row>(table: string) =>
  () =>
    rowsOrNone<Row>($api.get(`${table}?active=true`))

const codesOfCategory = (item_category_id: Id) => () =>
  $api
    .post('to_get_all_mstr_custom_route', {
      tbl_params: [
        {
          table_name: 'hs_code',
          if_exist_where: 'true',
          where_condition: { active: true, item_category_id },
          select_condition: ['id', 'name', 'description'],
          final_variable: 'hs_code_Dataset',
        },
      ],
    })
    .then(({ data }) => listOf<HsCode>({ data: data.data }, 'hs_code_Dataset'))

export type ItemLevels = ReturnType<typeof useLevels>

/**
 * The levels of an item. A choice narrows the lists that depend on it, updates the item code and fills in
 * other fields. A saved item stays as it is until the user chooses something.
 */
export function useLevels(
  form: Ref<ItemFields>,
  lists: LevelLists,
  { shelfLife, changed }: { shelfLife(days: number | string | null): unknown; changed(): unknown },
) {
  const divisions = useChoices(lists.divisions)
  const sections = useChoices(lists.sections)
  const categories = useChoices(lists.categories)
  const types = useChoices(lists.types)
  const classifications = useChoices(lists.classifications)
  const hsCodes = useChoices(lists.hsCodes)
  const latestLife = latestOnly()

  const code = useItemCode(
    form,
    [
      { level: 'Division', label: 'division', key: 'spare_group_master_id', list: divisions.list },
      { level: 'Section', label: 'section', key: 'spare_parts_master_id', list: sections.list },
      { level: 'Item Category', label: 'category', key: 'item_category_id', list: categories.list },
      { level: 'Item Type', label: 'type', key: 'item_type_id', list: types.list },
      {
        level: 'Item Classification',
        label: 'classification',
        key: 'item_classification_id',
        list: classifications.list,
      },
    ],
    lists.settings,
  )
  function build() {
    code.build()
    changed()
  }

  async function narrowSections(division: Id | null) {
    if (!division) return sections.close('Choose a division first')
    const params = { division_id: [division], active: true }
    await sections.narrow(() => rowsOrNone($api.get('onchanges_division_To_Section', { params })))
  }
  async function narrowCategories(section: Id | null) {
    if (!section) return categories.close('Choose a section first')
    const params = { section_id: [section], active: true }
    await categories.narrow(() => rowsOrNone($api.get('onchanges_section_To_ItemCategory', { params })))
  }

  function checkLitres() {
    const section = sections.list.rows.find(({ id }) => sameId(id, form.value.spare_parts_master_id))
    form.value.is_content_ltr = isLitreSection(section?.spare_parts_name)
    if (!form.value.is_content_ltr) form.value.ltr_content_ratio = 1
  }

  /**
   * Loads the shelf life of the category. If that fails, `holds` allows saving with the one already stored.
   */
  async function askShelfLife(holds = false) {
    const { item_category_id } = form.value
    lifeRead.state = 'running'
    try {
      const asked = $api.post('validate_item_shelf_life_passing_query', { item_category_id })
      const rows = await latestLife(rowsOrNone<{ no_of_life_days: number }>(asked))
      if (!rows) return
      shelfLife(rows[0]?.no_of_life_days ?? null)
      lifeRead.state = 'done'
    } catch (error) {
      logFailure('Shelf life', error)
      lifeRead.state = holds ? 'done' : 'failed'
    }
  }
  const lifeRead: NeededRead = reactive({ state: 'done', again: () => askShelfLife() })

  const describe = () =>
    (form.value.hs_code_desc =
      hsCodes.list.rows.find(({ id }) => sameId(id, form.value.hs_code_id))?.description ?? '')

  /** Whether the first HS code of the category is still to be filled in. */
  const isCodeDue = ref(false)
  const hsRead = reactive({
    state: computed(() => {
      if (!isCodeDue.value || form.value.hs_code_id) return 'done'
      return hsCodes.list.failed ? 'failed' : 'running'
    }),
    again: () => hsCodes.list.readAgain(),
  }) as NeededRead

  /** Loads the HS codes of a category and fills in the first one, unless `keeps` is set. */
  async function takeHsCodes(category: Id, keeps = false) {
    if (!keeps) Object.assign(form.value, { hs_code_id: null, hs_code_desc: '' })
    isCodeDue.value = !keeps
    await hsCodes.narrow(codesOfCategory(category))
  }
  // The field can also reload the list.
  watch(
    () => hsCodes.list.rows,
    ([first]) => {
      if (!isCodeDue.value || hsCodes.list.count === undefined) return
      isCodeDue.value = false
      if (form.value.hs_code_id || !first) return
      form.value.hs_code_id = first.id
      describe()
    },
  )

  const levels = reactive({
    divisions: divisions.list,
    sections: sections.list,
    categories: categories.list,
    types: types.list,
    classifications: classifications.list,
    hsCodes: hsCodes.list,
    /** What must be loaded before the item can be saved. */
    reads: [code.reading, lifeRead, hsRead],
    /** Levels that add no code, because the record chosen there is no longer offered. */
    uncoded: code.lost,
    askShelfLife,

    /** Called after a missing record was added. All records are then offered, including the new one. */
    added: {
      division: () => divisions.widen(allOf('spare_group_master')),
      section: () => sections.widen(allOf('spare_parts_master')),
      category: () => categories.widen(allOf('item_category')),
      type: () => types.widen(allOf('item_type')),
      classification: () => classifications.widen(allOf('item_classification')),
      hsCode() {
        isCodeDue.value = false
        hsCodes.widen(allOf('hs_code'))
      },
    },

    async chooseDivision(id: Id | null) {
      Object.assign(form.value, { spare_group_master_id: id, spare_parts_master_id: null })
      build()
      await narrowSections(id)
    },
    async chooseSection(id: Id | null) {
      Object.assign(form.value, { spare_parts_master_id: id, item_category_id: null })
      checkLitres()
      build()
      await narrowCategories(id)
    },
    async chooseCategory(id: Id | null) {
      form.value.item_category_id = id
      build()
      if (id) await Promise.all([takeHsCodes(id), askShelfLife()])
    },
    chooseType(id: Id | null) {
      form.value.item_type_id = id
      build()
    },
    chooseClassification(id: Id | null) {
      form.value.item_classification_id = id
      build()
    },
    chooseHsCode(id: Id | null) {
      form.value.hs_code_id = id
      describe()
    },

    /** Adjusts the levels after the choices of another item were copied into the form. */
    async takeOver() {
      const { spare_group_master_id, spare_parts_master_id, item_category_id, name } = form.value
      await Promise.all([
        narrowSections(spare_group_master_id),
        narrowCategories(spare_parts_master_id),
        item_category_id && takeHsCodes(item_category_id, true),
        item_category_id && askShelfLife(),
      ])
      checkLitres()
      build()
      form.value.name = name
    },
  })
  return levels
}
