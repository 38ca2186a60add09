import { column, text } from '@/frame/masters/definition'
import { platformForm, platformMaster, toldInPopup, unique } from './platform-master'
import { platformScreens } from './screens'

const entered = {
  fields: [
    text('name', 'Name', { required: 'Name is required' }),
    text('code', 'Code', { placeholder: 'MIROVANE_CHCK', required: 'Code is required' }),
  ],
  ...unique('product?active=true', { field: 'code' }),
  taken: 'Product Code already exists!',
  dropsTaken: 'code' as const,
}

/** What tenants take; menus and screens know the products by their codes. */
export const product = platformMaster({
  title: 'Products',
  one: 'product',
  table: 'product',
  ...platformScreens.product,
  changed: toldInPopup,
  ends: async () => 'All organisations that use it will lose it.',
  columns: [column('Name', 'name'), column('Code', 'code')],
  add: platformForm({ ...entered, heading: 'Add Product' }),
  edit: platformForm({ ...entered, heading: 'Edit Product' }),
})
