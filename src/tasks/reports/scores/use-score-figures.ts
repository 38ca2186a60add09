import { computed } from 'vue'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import { averageScore, completionShare, scoreOf, type Scored } from './score-figures'

/** A value that is calculated from several lists, once all of them are loaded. */
interface Figure {
  label: string
  value?: string
  failed: boolean
  readAgain(): void
}

type Source = Pick<ListedRows<unknown>, 'count' | 'failed' | 'readAgain'>

/** Calculates how well all work of the entity was done, whatever the period. */
export function useScoreFigures() {
  const entity = session.text('ENTITY_ID')
  const read = <Row>(address: string) => useRecordList<Row>(address)

  const tasks = read<Scored>(path`/assigned_tasks_completed?entity_id=${entity}`)
  const cases = read<Scored>(path`/completed_casebased_tasks?entity_id=${entity}`)
  const tickets = read<Scored>(path`/get_ticketScore/ticket_allocation?entity_id=${entity}`)
  const openTasks = read<number>(path`/employee_assigned_count?entity_id=${entity}`)
  const openTickets = read<number>(path`all_assignedtickets_count?entity_id=${entity}`)
  const openCases = read<number>(path`assigned_casebased_tasks_count?entity_id=${entity}`)

  const closed = [tasks, tickets, cases]
  const open = [openTasks, openTickets, openCases]

  function figure(label: string, sources: Source[], value: () => string): Figure {
    return {
      label,
      value: sources.every(({ count }) => count !== undefined) ? value() : undefined,
      failed: sources.some(({ failed }) => failed),
      readAgain: () => sources.filter(({ failed }) => failed).forEach((source) => source.readAgain()),
    }
  }

  const figures = computed(() => [
    figure('Compliance score', [tasks], () => scoreOfAll(tasks)),
    figure('Ticket score', [tickets], () => scoreOfAll(tickets)),
    figure('Case score', [cases], () => scoreOfAll(cases)),
    figure('Compliance with cases', [tasks, cases], () =>
      score((averageScore(tasks.rows) + averageScore(cases.rows)) / 2),
    ),
    figure('Completed', [...closed, ...open], () => {
      const counts = open.map(({ rows }) => Number(rows[0] ?? 0))
      const share = completionShare(
        closed.map(({ rows }) => rows.length),
        counts,
      )
      return `${share.toFixed(2)} %`
    }),
  ])

  /** Reloads the numbers of open tickets and case tasks, because there may be new ones. */
  const readOpenCounts = () => [openTickets, openCases].forEach((count) => count.readAgain())

  return { figures, readOpenCounts }
}

/** Returns the average score, or "-" if there is closed work but none of it has a score. */
const scoreOfAll = ({ rows }: { rows: Scored[] }) =>
  rows.length && rows.every((row) => scoreOf(row) === null) ? '-' : score(averageScore(rows))

const score = (average: number) => (average ? average.toFixed(2) : '0')
