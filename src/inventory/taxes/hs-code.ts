import { column, type StoredRecord } from '@/frame/masters/definition'
import { formAddress } from '@/frame/masters/routes'
import { filledForm } from '@/kit/forms/filled-form'
import { ACTIONS } from '@/kit/lists/table-columns'
import { VIEW, type RowButton } from '@/kit/lists/row-buttons'
import { inventoryMaster } from '../masters/inventory-master'
import { hsCodeScreens } from './screens'

/** Codes of goods for tax documents. They have a separate form, which includes their taxes. */
export const hsCode = inventoryMaster({
  title: 'HSN codes',
  one: 'HSN code',
  table: 'hs_code',
  ...hsCodeScreens,
  naming: 'name',
  columns: [
    column('Action', ACTIONS),
    column('HS Code', 'name'),
    column('Description', 'description'),
    column('Item Category', 'item_category_name'),
  ],
})

export const hsCodeButtons: RowButton<StoredRecord>[] = [
  { ...VIEW, to: ({ id }) => formAddress(hsCodeScreens.places.form, 'View', id) },
]

export interface HsCode {
  name: string
  description: string | null
  item_category_id: number | null
  purchase_rate: unknown
  selling_rate: unknown
  purchase_tax_id: number | null
  selling_tax_id: number | null
}

/**
 * Returns an empty code. Its rates and tax ids cannot be entered here: saved ones are sent back unchanged.
 */
export const blankCode = (): HsCode => ({
  name: '',
  description: '',
  item_category_id: null,
  purchase_rate: null,
  selling_rate: null,
  purchase_tax_id: null,
  selling_tax_id: null,
})

/** Returns the form fields of a saved code. */
export const codeFields = (code: Partial<HsCode>): HsCode => filledForm(blankCode(), code)
