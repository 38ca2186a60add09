import { sameId, type Id } from '@/kit/values/ids'
import type { Allocation, Ticket } from '../tickets/ticket'
import { storedMoment } from '../tickets/ticket-form'
import { modeOf } from './closing-rule'

/** The planned part of an assignee: a position in the order, or a named task that depends on another one. */
export interface PlannedPart {
  sequence: number
  assigneeId: Id | null
  closure_date: string | null
  task_name: string
  description: string
  /** The number of the task that this one depends on, or 0. */
  dependentOn: number
}

export type Order = 'sequence' | 'tasks'

const blankPart = (sequence: number): PlannedPart => ({
  sequence,
  assigneeId: null,
  closure_date: null,
  task_name: '',
  description: '',
  dependentOn: 0,
})

/** Returns the saved parts, or else those planned before. Assignees without a part get an empty one. */
export function plannedParts(
  order: Order,
  stored: readonly Allocation[],
  planned: readonly PlannedPart[],
  people: readonly Id[],
): PlannedPart[] {
  if (!stored.length && planned.length) return followPeople(planned, people)
  return Array.from({ length: stored.length || people.length }, (_, index) => {
    const part = blankPart(index + 1)
    const row = stored.find((one) =>
      order === 'sequence'
        ? Number(one.sequence_order) === index + 1
        : one.task && Number(one.dependent_on ?? 0) === index,
    )
    if (!row) return part
    return {
      ...part,
      assigneeId: row.assigned_to,
      closure_date: row.expected_closure_date ?? null,
      task_name: row.task ?? '',
      description: row.description ?? '',
      dependentOn: Number(row.dependent_on ?? 0),
    }
  })
}

/**
 * Adapts the planned parts to the current assignees. If there are fewer than before, the parts of removed
 * people are dropped. Otherwise these parts stay, without an assignee.
 */
function followPeople(planned: readonly PlannedPart[], people: readonly Id[]): PlannedPart[] {
  const isChosen = ({ assigneeId }: PlannedPart) => people.some((id) => sameId(id, assigneeId))
  const kept = planned.length > people.length ? planned.filter(isChosen) : planned
  const numbers = new Map(kept.map(({ sequence }, index) => [sequence, index + 1]))
  return people.map((_, index) => {
    const part = kept[index]
    if (!part) return blankPart(index + 1)
    const assigneeId = isChosen(part) ? part.assigneeId : null
    return { ...part, assigneeId, sequence: index + 1, dependentOn: numbers.get(part.dependentOn) ?? 0 }
  })
}

/** Returns the values chosen in the rows above, which are not offered again. */
export const takenAbove = <Field extends keyof PlannedPart>(
  parts: readonly PlannedPart[],
  index: number,
  field: Field,
) => parts.slice(0, index).map((part) => part[field])

/** Whether all tasks form a chain that starts with the first one. A task must not depend on itself. */
function isOneChain(tasks: readonly PlannedPart[]) {
  const reached = new Set<number>()
  let waitedFor = 0
  while (!reached.has(waitedFor)) {
    reached.add(waitedFor)
    waitedFor = tasks.find(({ dependentOn }) => dependentOn === waitedFor)?.sequence ?? 0
  }
  return reached.size === tasks.length + 1
}

interface Plan {
  ticket: Ticket
  users: readonly Id[]
  /** 0 if anyone can close the ticket, 1 if all assignees have to close their part. */
  rule: 0 | 1
  sequence: readonly PlannedPart[]
  tasks: readonly PlannedPart[]
  entity: Id
}

type NewPart = Omit<Allocation, 'id'>

/** Returns the parts to save, or a message that says what is wrong with the plan. */
export function newParts({ ticket, users, rule, sequence, tasks, entity }: Plan): NewPart[] | string {
  const isPlanned = (parts: readonly PlannedPart[]) =>
    parts.length === users.length &&
    users.every((id) => parts.some(({ assigneeId }) => sameId(assigneeId, id)))
  const whole = {
    ticket_id: ticket.id,
    ticket_expected_close_date: storedMoment(ticket.excepted_close_date),
    entity,
  }

  if (rule === 1 && sequence.length) {
    if (!isPlanned(sequence)) return 'Give each assignee one place in the sequence.'
    return sequence.map((part) => ({
      ticket_no: ticket.tkt_id,
      assigned_to: part.assigneeId!,
      assigned_status: 1,
      sequence_status: true,
      sequence_order: part.sequence,
      expected_closure_date: part.closure_date,
      ...whole,
    }))
  }
  if (rule === 1 && tasks.length) {
    const chain = users.flatMap((_, place) => tasks.find(({ dependentOn }) => dependentOn === place) ?? [])
    if (!isPlanned(tasks) || chain.length !== users.length || !isOneChain(tasks))
      return 'Give each assignee one task, and let each task except the first depend on another one.'
    return chain.map((part) => ({
      ticket_no: ticket.tkt_id,
      assigned_to: part.assigneeId!,
      assigned_status: 1,
      dependent_on: part.dependentOn,
      description: part.description,
      task: part.task_name,
      expected_closure_date: part.closure_date,
      entity,
    }))
  }
  return users.map((assigned_to) => ({
    ticket_no: ticket.tkt_id,
    assigned_to,
    assigned_status: rule,
    ...whole,
  }))
}

/** Whether an order of this kind is saved. It can then only be viewed. */
export const isStored = (order: Order, rows: readonly Allocation[]) => modeOf(rows) === order
