import { path } from '@/kit/requests/path'
import { form, recordOr, text, type MasterDefinition } from '@/frame/masters/definition'
import { liftMaster } from '@/frame/masters/groups/lift-master'

/** How the lift pages describe a master whose records are a name and nothing else. */
export interface AddDialogData {
  title: string
  /** Its table, and the field of the name. */
  route: string
  fieldName: string
  /** Address of the name check, which takes the name as a piece of its path or as a parameter. */
  validateRoute: string
  validateFlag: 'route' | 'params' | ''
}

/** The master as its add form needs it; without a way to check the name nothing is saved. */
export function addDialogMaster({
  title,
  route,
  fieldName,
  validateRoute,
  validateFlag,
}: AddDialogData): MasterDefinition {
  const nameOf = (values: Record<string, string>) => values[fieldName] ?? ''
  return liftMaster({
    title,
    one: title,
    table: route,
    code: '',
    columns: [],
    add: form({
      heading: `Add ${title}`,
      fields: [text(fieldName, title, { required: '*required' })],
      buttons: [' Save ', ' Close '],
      ready: () => validateFlag !== '',
      check(values) {
        const name = nameOf(values).toLowerCase()
        const asked = validateFlag === 'route' ? path`${name}` : path`?${fieldName}=${name}`
        return `${validateRoute}/${asked}`
      },
      taken: (values) => `${title}  ${nameOf(values)}   already exists`,
      takenIn: 'toast',
      record: (values, { entity }) => ({ [fieldName]: nameOf(values), entity_id: entity }),
      report: recordOr('addItem', 'closeDialog'),
      empties: 'always',
    }),
  })
}
