/** What differs between budgets and actual figures. Everything else is the same for both. */
export interface StatementKind {
  /** The address of the headers, and the key for a header in a body. */
  header: KindName
  /** The address of the rows, and the key for a row in a body. `history` is the one for their copies. */
  row: string
  history: string
  /** The address that returns the rows of a section. */
  view: string
  screen: string
  /** The name in headings: "Budget". */
  title: string
  landing: string
  /** Whether a changed row is sent with its position. */
  numbersRows: boolean
  /** Whether a whole row can be cleared at once. */
  clearsRows: boolean
  /** Whether the alert about the balance closes before everything is saved. */
  closesAlertFirst: boolean
}

export type KindName = 'budget' | 'actual'

export const statementKinds: Record<KindName, StatementKind> = {
  budget: {
    header: 'budget',
    row: 'budget_entry',
    history: 'history_budget_entry',
    view: '/budget_view',
    screen: 'SCN_BUDGET',
    title: 'Budget',
    landing: '/budget',
    numbersRows: true,
    clearsRows: true,
    closesAlertFirst: true,
  },
  actual: {
    header: 'actual',
    row: 'actual_entry',
    history: 'history_actual_entry',
    view: '/actual_view',
    screen: 'SCN_ACTUAL',
    title: 'Actual',
    landing: '/actual',
    numbersRows: false,
    clearsRows: false,
    closesAlertFirst: false,
  },
}
