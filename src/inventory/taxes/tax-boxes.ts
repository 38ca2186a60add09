/** The taxes of an HSN code: whether each is part of purchase orders, and of the cost of goods sold. */

export type TaxBox = 'is_included_in_po' | 'to_be_added_in_cogs'

/** A tax rate as it is offered to a code, with what the code says of it. */
export interface OfferedTax extends Partial<Record<TaxBox, boolean | null>> {
  id: number
  tax_name: string
  taxes_agency_name: string | null
  tax_rate_type: string | null
}

const isIndirect = ({ tax_rate_type }: OfferedTax) => tax_rate_type === 'Indirect'

/** At most one indirect tax holds each box: whichever changes, the others are cleared. */
export function toggleTaxBox(taxes: readonly OfferedTax[], tax: OfferedTax, box: TaxBox, ticked: boolean) {
  if (isIndirect(tax)) for (const other of taxes.filter(isIndirect)) other[box] = false
  tax[box] = ticked
}

/** All boxes of a column; indirect taxes are only cleared together, never ticked. */
export function toggleTaxColumn(taxes: readonly OfferedTax[], box: TaxBox, ticked: boolean) {
  for (const tax of taxes) if (!ticked || !isIndirect(tax)) tax[box] = ticked
}

const boxesOf = (tax: OfferedTax) => ({
  is_included_in_po: Boolean(tax.is_included_in_po),
  to_be_added_in_cogs: Boolean(tax.to_be_added_in_cogs),
})

/** The boxes of all taxes by their ids. */
export const tickedTaxes = (taxes: readonly OfferedTax[]) =>
  Object.fromEntries(taxes.map((tax) => [tax.id, boxesOf(tax)]))

/** The whole set of a code, as it is stored. */
export const taxRows = (taxes: readonly OfferedTax[], hs_code_id: number) =>
  taxes.map((tax) => ({ hs_code_id, tax_id: tax.id, ...boxesOf(tax) }))
