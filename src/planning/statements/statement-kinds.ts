/** What tells budgets and actual figures apart; everything else is the same for both. */
export interface StatementKind {
  /** Of the header: its address and the member of a body that holds it. */
  header: KindName
  /** The same of a row, and of its copy in the history. */
  row: string
  history: string
  /** Where the rows of a section are read. */
  view: string
  screen: string
  /** "Budget" */
  title: string
  landing: string
  /** A changed row says where it stands. */
  numbersRows: boolean
  /** A whole row can be emptied at once. */
  clearsRows: boolean
  /** The alert about the balance goes as soon as it is answered, not only once everything is stored. */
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
