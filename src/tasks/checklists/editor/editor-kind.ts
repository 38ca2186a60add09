import { session } from '@/frame/session/session'
import type { RowActionName } from '../row-actions'

/** What differs between the two checklist editors. */
export interface EditorKind {
  /** Returns what is saved along with a field of the checklist. */
  withField(isNew: boolean): Record<string, unknown>
  /** Returns what is saved along with the name of a task. */
  withTask(place: number, isMoved: boolean): Record<string, unknown>
  /** Returns what is saved along with the name of a form in the list of all forms. */
  withForm(): Record<string, unknown>
  /** The field that holds the processes of a checklist, or its only process. */
  process: 'process_id_mutiple' | 'processid'
  /** Whether names must be unique, lifts and KPIs can be chosen, and deleting work updates the reports. */
  isFull: boolean
  without?: readonly RowActionName[]
}

const entity = () => session.text('ENTITY_ID')

/** The editor on the checklist master page. */
export const fullEditor: EditorKind = {
  withField: (isNew) => ({
    entity: entity(),
    [isNew ? 'created_by' : 'updated_by']: session.text('USER_ID'),
  }),
  withTask: (place) => ({ entity: entity(), display_order: place }),
  withForm: () => ({ entity: entity() }),
  process: 'process_id_mutiple',
  isFull: true,
}

/** The editor on the page of checklists by type. */
export const plainEditor: EditorKind = {
  withField: () => ({}),
  withTask: (place, isMoved) => (isMoved ? fullEditor.withTask(place, isMoved) : {}),
  withForm: () => ({}),
  process: 'processid',
  isFull: false,
  without: ['kpis', 'sla', 'visits', 'reassign'],
}
