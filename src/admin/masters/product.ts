/*
 * Defines the platform owner's list of products. Both forms require a name and a code, and share
 * the check for duplicates.
 */
import { column, text } from '@/frame/masters/definition'
import { platformForm, platformMaster, reportedInPopup, unique } from './platform-master'
import { platformScreens } from './screens'

/**
 * Uniqueness applies to the code, not the name: two products may share a name, but a code held by
 * an active product is rejected and cleared.
 */
const entered = {
  fields: [
    text('name', 'Name', { required: 'Name is required' }),
    text('code', 'Code', { placeholder: 'MIROVANE_CHCK', required: 'Code is required' }),
  ],
  ...unique('product?active=true', { field: 'code' }),
  taken: 'Product Code already exists!',
  dropsTaken: 'code' as const,
}

/** The products that tenants can have. Menus and screens refer to them by code. */
export const product = platformMaster({
  title: 'Products',
  one: 'product',
  table: 'product',
  ...platformScreens.product,
  changed: reportedInPopup,
  ends: async () => 'All organisations that use it will lose it.',
  columns: [column('Name', 'name'), column('Code', 'code')],
  add: platformForm({ ...entered, heading: 'Add Product' }),
  edit: platformForm({ ...entered, heading: 'Edit Product' }),
})
