import type { TransactionType } from '@/approvals/kinds'
import type { Id } from '@/kit/values/ids'
import type { Typed } from '../schedules/lift-entry'

export const DELEGATION_TYPES = { Monetary: 'Monetary', NonMonetary: 'Non-monetary' } as const
export type DelegationType = keyof typeof DELEGATION_TYPES

/** One level of those who verify or approve, as it is entered. */
export interface DelegatedLevel {
  employees: Id[]
  condn: 'AND' | 'OR'
  fromamt?: Typed
  toamt?: Typed
}

/** Who prepares, verifies and approves one kind of transaction of a department. */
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

/** What the form holds of a stored delegation; a part without levels offers an empty one. */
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

/** What is stored: levels nobody was chosen for are left out, and only money has ranges. */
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
  /** By keys such as "verifier_1". */
  verifier: Record<string, ListedLevel>
  approver: Record<string, ListedLevel>
}

/** A delegation as it is told: who prepares, verifies or approves can be null where that is nobody. */
type ToldDelegation = Omit<ListedDelegation, 'prepared_by' | Part> & {
  [List in 'prepared_by' | Part]?: ListedDelegation[List] | null
}

export const listedDelegation = (told: ToldDelegation): ListedDelegation => ({
  ...told,
  prepared_by: told.prepared_by ?? [],
  verifier: told.verifier ?? {},
  approver: told.approver ?? {},
})

const isPresent = (amount: Typed | undefined) => amount !== null && amount !== undefined && amount !== ''
const hasRange = ({ fromamt, toamt }: ListedLevel) => isPresent(fromamt) && isPresent(toamt)

/** The amounts of a level, as its cell names them. */
export const rangeOf = (level: ListedLevel) =>
  hasRange(level) ? `From_Amt: ${level.fromamt}, To_Amt: ${level.toamt}` : ''

/** What the workbook says of a level. */
function exported(level: ListedLevel | undefined, part: Part): string {
  if (!level) return ''
  if (part === 'verifier') return level.condn ? `${level.name} - Condn: ${level.condn}` : level.name
  const range = `From_Amt: ${level.fromamt},To_Amt: ${level.toamt}`
  return hasRange(level) ? `${level.name} - Condn: ${level.condn ?? ''},${range}` : level.name
}

type Part = 'verifier' | 'approver'
const HEADINGS: Record<Part, string> = { verifier: 'Verifier ', approver: 'Approver ' }

/** A column for each level that occurs, in the order in which they first appear. */
export const levelColumns = (rows: readonly ListedDelegation[]) =>
  (['verifier', 'approver'] as const).flatMap((part) =>
    [...new Set(rows.flatMap((row) => Object.keys(row[part])))].map((value) => ({
      text: HEADINGS[part] + value.split('_')[1],
      value,
      levelOf: (row: ListedDelegation): ListedLevel | undefined => row[part][value],
      exported: (row: ListedDelegation) => exported(row[part][value], part),
    })),
  )
