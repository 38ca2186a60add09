/*
 * Defines the platform owner's list of assets, which are entered by name alone. The add and edit
 * forms share one set of fields, and activating or inactivating reports in a popup instead of the
 * default toast.
 */
import { column, text } from '@/frame/masters/definition'
import { notListed } from '@/kit/lists/not-listed'
import { platformForm, platformMaster, reportedInPopup } from './platform-master'
import { platformScreens } from './screens'

const fields = [text('name', 'Name', { required: 'Name is required' })]

/** The kinds of assets that tenants with lift care can have. */
export const asset = platformMaster({
  title: 'Assets',
  one: 'asset',
  table: 'assets',
  listedOnly: true,
  wrapper: 'asset',
  ...platformScreens.asset,
  instead: () => notListed,
  changed: reportedInPopup,
  columns: [column('Name', 'name')],
  add: platformForm({ heading: 'Add Asset', fields }),
  edit: platformForm({ heading: 'Edit Asset', fields }),
})
