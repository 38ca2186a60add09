// Whether each tax of an HSN code is included in purchase orders and in the cost of goods sold.

export type TaxBox = 'is_included_in_po' | 'to_be_added_in_cogs'

/** A tax rate offered for an HSN code, with the boxes that are ticked for this code. */
export interface OfferedTax extends Partial<Record<TaxBox, boolean | null>> {
  id: number
  tax_name: string
  taxes_agency_name: string | null
  tax_rate_type: string | null
}

const isIndirect = ({ tax_rate_type }: OfferedTax) => tax_rate_type === 'Indirect'

/**
 * Ticks or clears a box. Only one indirect tax can have it ticked, so the other indirect taxes are cleared.
 */
export function toggleTaxBox(taxes: readonly OfferedTax[], tax: OfferedTax, box: TaxBox, ticked: boolean) {
  if (isIndirect(tax)) for (const other of taxes.filter(isIndirect)) other[box] = false
  tax[box] = ticked
}

/** Ticks or clears all boxes in a column. Indirect taxes are only cleared, never ticked. */
export function toggleTaxColumn(taxes: readonly OfferedTax[], box: TaxBox, ticked: boolean) {
  for (const tax of taxes) if (!ticked || !isIndirect(tax)) tax[box] = ticked
}

const boxesOf = (tax: OfferedTax) => ({
  is_included_in_po: Boolean(tax.is_included_in_po),
  to_be_added_in_cogs: Boolean(tax.to_be_added_in_cogs),
})

/** Returns the boxes of all taxes by their ids. */
export const tickedTaxes = (taxes: readonly OfferedTax[]) =>
  Object.fromEntries(taxes.map((tax) => [tax.id, boxesOf(tax)]))

/** Returns the rows that replace all taxes of a code. */
export const taxRows = (taxes: readonly OfferedTax[], hs_code_id: number) =>
  taxes.map((tax) => ({ hs_code_id, tax_id: tax.id, ...boxesOf(tax) }))
