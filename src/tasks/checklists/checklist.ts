/** How the work of a checklist comes about, and the names under which people choose it. */
export const checklistTypes = [
  { id: 'process', name: 'Process' },
  { id: 'case', name: 'Case' },
  { id: 'responsibility', name: 'Role Based' },
] as const

export type ChecklistType = (typeof checklistTypes)[number]['id']
