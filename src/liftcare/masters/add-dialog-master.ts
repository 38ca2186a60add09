import { path } from '@/kit/requests/path'
import { form, recordOr, text, type MasterDefinition } from '@/frame/masters/definition'
import { liftMaster } from '@/frame/masters/groups/lift-master'

/** Describes a master whose records only have a name. */
export interface AddDialogData {
  title: string
  /** The table, and the field that holds the name. */
  route: string
  fieldName: string
  /** The address that checks the name, which is sent as part of the path or as a parameter. */
  validateRoute: string
  validateFlag: 'route' | 'params' | ''
}

/** Returns the definition for the add form. Nothing can be saved if there is no way to check the name. */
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
