/** A row of a collection, as the analytics service keeps it. */
export type CollectionRow = Record<string, unknown>

/** The fields that only change their name, if at all: that of the production row, then that of the collection. */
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

/** A row as the production table takes it. The collections have the two dates the other way round. */
export const productionRow = (row: CollectionRow): Record<string, unknown> => ({
  ...Object.fromEntries(FIELDS.map(([name, source]) => [name, row[source]])),
  pcs: String(Math.ceil(Number(row.pcs) || 0)),
  tarwt: row.tarwt ? String(row.tarwt) : null,
})
