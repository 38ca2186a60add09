const figure = {
  dimension: 'division Wise Analysis',
  particulars: [{ column: 'Gold' }, { column: 'Diamond' }],
  numerator: null,
  denominator: null,
  entity_id: 1,
}

/** Two monthly KPI figures for trying out the analytics service. */
const FIGURES = [
  { emp_id: 'P001', kpicode: '64f1c0a2b7d93e5586a1c4d2', kpiname: 'Sales', actual: 1250.75, target: 1400.5 },
  { emp_id: 'P002', kpicode: 'NCUST', kpiname: 'New customers', actual: 12.25, target: 15.5 },
].map((own) => ({ ...own, ...figure }))

/** Returns the body to send, which holds the figures three times. */
export const sampleFigures = (from: string) => ({
  overall_dataset: [1, 2, 3].map(() => ({
    tbl_monthly_pellix: FIGURES,
    target_flag: false,
    from,
    entity_id: 1,
  })),
})
