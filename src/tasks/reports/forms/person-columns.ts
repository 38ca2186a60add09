/*
 * Describes the table of statistics per person: the shape of a row, and the columns that show it
 * in this order. The field names tie both together, so a renamed field must change in each.
 */
import type { Column } from '@/kit/lists/record-rows'

/** The task statistics of one person. */
export interface PersonRow {
  /**
   * Rows from several requests are joined by assignedId, not by this name, which can be null.
   */
  assignedto: string | null
  total_checklist_assigned: number
  total_task_assigned: number
  taskscompleted: number
  yettocomplete: number
  completed_percentage: number
  ontime: number
  task_delayed: number
  reassigned: number
  cantcompleted: number
  discipline_percentage: number
}

/**
 * Accepts only fields of PersonRow, so a misspelt one fails type checking.
 */
const figure = (text: string, value: keyof PersonRow): Column<PersonRow> => ({ text, value, align: 'end' })

export const personColumns: Column<PersonRow>[] = [
  { text: 'Employee Name ', value: 'assignedto' },
  figure('Total Checklist Assigned', 'total_checklist_assigned'),
  figure('Total Tasks Assigned', 'total_task_assigned'),
  figure('Tasks Completed', 'taskscompleted'),
  figure('Tasks Pending', 'yettocomplete'),
  figure('Completion %', 'completed_percentage'),
  figure('Task Completed On time', 'ontime'),
  figure('Tasks Delayed', 'task_delayed'),
  figure('Tasks Reassigned', 'reassigned'),
  figure("Tasks Couldn't Completed", 'cantcompleted'),
  figure('Discipline %', 'discipline_percentage'),
]
