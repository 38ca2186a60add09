/** A row of a collection in the analytics service. */
export type CollectionRow = Record<string, unknown>

/** Fields copied to the production table. "a=b" copies field b of the collection to field a. */
const FIELDS = `
  uccname=ucc_name order_dt=ir_date o name pcs wt jn design_no bara gala ir_date=order_dt deliv tarwt mnth finyr
  category company division branch segment client_name_as_per_sales=customername emloyee_name=salesman
`
  .trim()
  .split(/\s+/)
  .map((field) => {
    const [name = '', source = name] = field.split('=')
    return [name, source] as const
  })

/** Returns a row for the production table. In the collections, its two dates are the other way round. */
export const productionRow = (row: CollectionRow): Record<string, unknown> => ({
  ...Object.fromEntries(FIELDS.map(([name, source]) => [name, row[source]])),
  pcs: String(Math.ceil(Number(row.pcs) || 0)),
  tarwt: row.tarwt ? String(row.tarwt) : null,
})
