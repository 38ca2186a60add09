import { column, text } from '@/frame/masters/definition'
import { platformForm, platformMaster, toldInPopup } from './platform-master'
import { platformScreens } from './screens'

const fields = [
  text('name', 'Name', { required: 'Name is required' }),
  text('code', 'Code', { placeholder: 'MIROVANE_CHCK', required: 'Code is required' }),
]

/** What tenants take; menus and screens know the products by their codes. */
export const product = platformMaster({
  title: 'Products',
  one: 'product',
  table: 'product',
  ...platformScreens.product,
  changed: toldInPopup,
  columns: [column('Name', 'name'), column('Code', 'code')],
  add: platformForm({ heading: 'Add Product', fields }),
  edit: platformForm({ heading: 'Edit Product', fields }),
})
