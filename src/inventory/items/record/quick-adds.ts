/*
 * Two helpers turn a short name into a form exported by a masters module, and the constants below
 * are the results. The item form and the material form take their division and section forms from
 * different modules.
 */
import type { QuickAddForm } from '@/kit/fields/QuickAddPick.vue'
import { lazyComponent } from '@/kit/requests/lazy-component'

// Forms that add a missing record from a pick list. Each is loaded when it is opened.

const ofLevels = (name: 'Division' | 'Sections' | 'ItemCategory' | 'ItemType' | 'ItemClassification') =>
  lazyComponent(async () => (await import('../../masters/item-levels'))[`${name}AddEdit`]) as QuickAddForm

/**
 * The helper appends "AddEdit", so "Division" loads the export DivisionAddEdit.
 */
export const DivisionAddEdit = ofLevels('Division')
export const SectionsAddEdit = ofLevels('Sections')
export const ItemCategoryAddEdit = ofLevels('ItemCategory')
export const ItemTypeAddEdit = ofLevels('ItemType')
export const ItemClassificationAddEdit = ofLevels('ItemClassification')

/**
 * A .vue file has its component as the default export, so no name is picked here.
 */
export const HSCodeAddEdit = lazyComponent(() => import('../../taxes/HSCodeAddEdit.vue'))
export const UOMAddEdit = lazyComponent(async () => (await import('../../masters/uom')).UOMAddEdit)

const ofMaterials = (name: 'SpareGroupAdd' | 'SpareCategoryAdd' | 'MaterialAdd') =>
  lazyComponent(
    async () => (await import('@/liftcare/masters/materials/material-masters'))[name],
  ) as QuickAddForm

/**
 * materialMode uses this and the next form in place of DivisionAddEdit and SectionsAddEdit.
 */
export const SpareGroupAdd = ofMaterials('SpareGroupAdd')
export const SpareCategoryAdd = ofMaterials('SpareCategoryAdd')
export const MaterialAdd = ofMaterials('MaterialAdd')
