/*
 * Holds the paths, route names and permission codes of the item master screens as plain data,
 * which the routes and the shelf life definition read. Levels and shelf lives use one form address
 * for adding and editing, with the record's id in the query. Attribute groups have two addresses
 * instead, and the id is part of the edit path.
 */
import type { MasterScreens } from '@/frame/masters/master-screens'

/** Returns the addresses of a list and its form, which adds and edits. The query contains the record's id. */
const onePage = (landing: string, name: string, form: string, id: string): MasterScreens['places'] => ({
  landing: { path: `/${landing}`, name },
  form: { path: `/${landing}/add_edit`, name: form, id },
})

/** Addresses of the screens for the five levels, with the screen codes of their permissions. */
export const levelScreens = {
  division: {
    code: 'SCRN_DIVISION_ITEM',
    places: onePage('division_landing', 'division_item_landing', 'division_add_edit', 'division_id'),
  },
  section: {
    code: 'SCRN_SECTION',
    places: onePage('section_landing', 'section_landing', 'sections_add_edit', 'section_id'),
  },
  itemCategory: {
    code: 'SCRN_ITEM_CATEGORY',
    places: onePage(
      'item_category_landing',
      'item_category_landing',
      'item_category_add_edit',
      'item_category_id',
    ),
  },
  itemType: {
    code: 'SCRN_ITEM_TYPE',
    places: onePage('item_type_landing', 'item_type_landing', 'item_type_add_edit', 'item_type_id'),
  },
  itemClassification: {
    code: 'SCRN_ITEM_CLASSIFICATION',
    places: onePage(
      'item_class_landing',
      'item_classification_landing',
      'item_classification_add_edit',
      'item_class_id',
    ),
  },
}

export const shelfLifeScreens = {
  code: 'SCRN_SHELF_LIFE',
  places: {
    landing: { path: '/shelf_life_landing', name: 'shelf_life_landing' },
    form: { path: '/shelf_life_landing/add_edit', name: 'shelf_life_add_edit', id: 'shelf_life_id' },
  },
}

/**
 * The edit path is not below the landing path, unlike the add path, so a change of the landing
 * path must be repeated in both.
 */
export const attributeGroupScreens = {
  code: 'SCRN_ATTRIBUTE_LOOKUP_GROUP',
  places: {
    landing: { path: '/attribute_lookup_group', name: 'attribute_lookup_group_landing' },
    add: { path: '/attribute_lookup_group/add', name: 'attribute_lookup_group_add' },
    edit: { path: '/attribute_lookup_group_edit/:id', name: 'attribute_lookup_group_edit' },
  },
}
