import type { TransactionType } from '@/approvals/kinds'
import type { Id } from '@/kit/values/ids'
import type { Typed } from '../schedules/lift-entry'

export const DELEGATION_TYPES = { Monetary: 'Monetary', NonMonetary: 'Non-monetary' } as const
export type DelegationType = keyof typeof DELEGATION_TYPES

/** One level of verifiers or approvers in the form. */
export interface DelegatedLevel {
  employees: Id[]
  condn: 'AND' | 'OR'
  fromamt?: Typed
  toamt?: Typed
}

/** Who prepares, verifies and approves one kind of transaction in a department. */
export interface Delegation {
  department: Id | null
  transaction: TransactionType | null
  delegation_type: DelegationType
  prepared_by: Id[]
  verifier: DelegatedLevel[]
  approver: DelegatedLevel[]
}

export const blankLevel = (): DelegatedLevel => ({ employees: [], condn: 'OR', fromamt: null, toamt: null })

export const blankDelegation = (): Delegation => ({
  department: null,
  transaction: null,
  delegation_type: 'Monetary',
  prepared_by: [],
  verifier: [blankLevel()],
  approver: [blankLevel()],
})

/** Returns the form values of a saved delegation. If a part has no levels, it gets an empty one. */
export function delegationForm(stored: Delegation): Delegation {
  const { department, transaction, delegation_type } = stored
  const levels = (those: DelegatedLevel[] | null) => (those?.length ? those : [blankLevel()])
  return {
    department,
    transaction,
    delegation_type,
    prepared_by: stored.prepared_by ?? [],
    verifier: levels(stored.verifier),
    approver: levels(stored.approver),
  }
}

/**
 * Returns a delegation as it is saved: without empty levels, and with amounts only for the type "Monetary".
 */
export function delegationRecord(form: Delegation): Delegation {
  const isMonetary = form.delegation_type === 'Monetary'
  const chosen = (levels: DelegatedLevel[]) => levels.filter(({ employees }) => employees.length > 0)
  return {
    ...form,
    verifier: chosen(form.verifier).map(({ employees, condn }) => ({ employees, condn })),
    approver: chosen(form.approver).map(({ fromamt, toamt, ...level }) => ({
      ...level,
      fromamt: isMonetary ? fromamt : null,
      toamt: isMonetary ? toamt : null,
    })),
  }
}

interface ListedLevel {
  condn: 'AND' | 'OR' | '' | null
  name: string
  fromamt?: Typed
  toamt?: Typed
}

export interface ListedDelegation {
  id: Id
  department: string
  transaction: string
  prepared_by: string[]
  /** The levels by keys such as "verifier_1". */
  verifier: Record<string, ListedLevel>
  approver: Record<string, ListedLevel>
}

/** A delegation as the server sends it, with null or nothing for missing people. */
type SentDelegation = Omit<ListedDelegation, 'prepared_by' | Part> & {
  [List in 'prepared_by' | Part]?: ListedDelegation[List] | null
}

export const listedDelegation = (sent: SentDelegation): ListedDelegation => ({
  ...sent,
  prepared_by: sent.prepared_by ?? [],
  verifier: sent.verifier ?? {},
  approver: sent.approver ?? {},
})

const isPresent = (amount: Typed | undefined) => amount !== null && amount !== undefined && amount !== ''
const hasRange = ({ fromamt, toamt }: ListedLevel) => isPresent(fromamt) && isPresent(toamt)

/** Returns the range of amounts of a level, as its cell shows it. */
export const rangeOf = (level: ListedLevel) =>
  hasRange(level) ? `From_Amt: ${level.fromamt}, To_Amt: ${level.toamt}` : ''

/** Returns the text for a level in the workbook. */
function exported(level: ListedLevel | undefined, part: Part): string {
  if (!level) return ''
  if (part === 'verifier') return level.condn ? `${level.name} - Condn: ${level.condn}` : level.name
  const range = `From_Amt: ${level.fromamt},To_Amt: ${level.toamt}`
  return hasRange(level) ? `${level.name} - Condn: ${level.condn ?? ''},${range}` : level.name
}

type Part = 'verifier' | 'approver'
const HEADINGS: Record<Part, string> = { verifier: 'Verifier ', approver: 'Approver ' }

/** Returns a column for each level in the rows, in the order in which they first appear. */
export const levelColumns = (rows: readonly ListedDelegation[]) =>
  (['verifier', 'approver'] as const).flatMap((part) =>
    [...new Set(rows.flatMap((row) => Object.keys(row[part])))].map((value) => ({
      text: HEADINGS[part] + value.split('_')[1],
      value,
      levelOf: (row: ListedDelegation): ListedLevel | undefined => row[part][value],
      exported: (row: ListedDelegation) => exported(row[part][value], part),
    })),
  )
