/*
 * Describes a checklist record and the columns in which lists show it. `ChecklistType` is derived
 * from `checklistTypes`, so a new entry there widens the type of `templatename` and gets its name
 * in the Template column without further changes.
 */
import type { Column } from '@/kit/lists/record-rows'
import type { Id } from '@/kit/values/ids'

/** The types of checklists, with the names shown to users. */
export const checklistTypes = [
  { id: 'process', name: 'Process' },
  { id: 'case', name: 'Case' },
  { id: 'responsibility', name: 'Role Based' },
] as const

export type ChecklistType = (typeof checklistTypes)[number]['id']

/** A checklist, as used in lists and in the editor. */
export interface Checklist {
  id: Id
  name: string | null
  description: string | null
  templatename: ChecklistType | null
  industry: string | null
  process_id_mutiple?: Id[] | null
  processid?: Id | null
  tbl_kpi_additions_id?: Id[] | null
  ticket_category?: Id | null
  drive_type?: Id | null
  policy_type?: Id | null
  highway_landing_type_id?: Id | null
  created_by?: Id | null
  transfer?: Id[] | null
}

export const checklistColumns: Column<Checklist>[] = [
  { text: 'Checklist', value: 'name', width: '30%' },
  { text: 'Description', value: 'description', width: '30%' },
  {
    text: 'Template',
    value: 'templatename',
    width: '15%',
    // The record holds the id, so 'responsibility' is shown as 'Role Based'. Null or an id that is
    // not listed gives an empty cell.
    format: (type) => checklistTypes.find(({ id }) => id === type)?.name ?? '',
  },
  { text: 'Industry', value: 'industry', width: '15%' },
]
