/** What the dashboard shows: tasks and tickets, only tasks, or only tickets. */
export type View = 'all' | 'tsk' | 'tkt'

export interface Counts {
  total: number
  completed: number
  pending: number
  delayed: number
}

const MEMBERS = ['total', 'completed', 'pending', 'delayed'] as const

export function cardCounts(view: View, tasks: Counts, tickets: Counts): Counts {
  if (view !== 'all') return view === 'tsk' ? tasks : tickets
  const sums = MEMBERS.map((member) => [member, tasks[member] + tickets[member]])
  return Object.fromEntries(sums) as Counts
}

/** The labels of the cards. They are the same for tasks and tickets. */
export const CARDS = [
  { member: 'total', label: 'Total', detail: 'Tasks' },
  { member: 'completed', label: 'Total Tasks', detail: 'Completed' },
  { member: 'pending', label: 'Pending', detail: 'Tasks' },
  { member: 'delayed', label: 'Tasks', detail: 'Delayed', alarming: true },
] as const
