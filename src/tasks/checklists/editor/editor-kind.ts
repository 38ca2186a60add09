import { session } from '@/frame/session/session'
import type { RowActionName } from '../row-actions'

/** What tells the two checklist editors apart: what travels with each change, and what they offer. */
export interface EditorKind {
  /** Beside a changed field of the checklist. */
  withField(isNew: boolean): Record<string, unknown>
  /** Beside the name of a task, which may have been moved. */
  withTask(place: number, isMoved: boolean): Record<string, unknown>
  /** Beside the name of a form in the list of all forms. */
  withForm(): Record<string, unknown>
  /** A checklist of one process, or of several. */
  process: 'process_id_mutiple' | 'processid'
  /** Names are looked up, lift care and KPIs have their fields, and deleted work is reported. */
  isFull: boolean
  without?: readonly RowActionName[]
}

const entity = () => session.text('ENTITY_ID')

/** Of the checklist master page. */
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

/** Of the checklists by type. */
export const plainEditor: EditorKind = {
  withField: () => ({}),
  withTask: (place, isMoved) => (isMoved ? fullEditor.withTask(place, isMoved) : {}),
  withForm: () => ({}),
  process: 'processid',
  isFull: false,
  without: ['kpis', 'sla', 'visits', 'reassign'],
}
