import type { ListedRows } from '@/kit/lists/listed-rows'
import { shownDate } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import type { Person } from '../reporting/people'
import type { Field } from './field-kinds'
import type { EmployeeForm, PhoneNumber, StoreRow } from './employee-form'
import type { EmployeeLists, Option } from './use-employee-lists'

/** Returns a record's name, "No longer in use" if its list lacks it, or "" until the list is loaded. */
const nameIn = ({ rows, count }: ListedRows<Option>, id: Id | null) =>
  id && count !== undefined ? (rows.find((option) => sameId(option.id, id))?.name ?? 'No longer in use') : ''

/** Returns the text that an employee's page shows for a field, or "" if there is nothing to show. */
export function fieldText(
  field: Field,
  form: EmployeeForm,
  lists: EmployeeLists,
  people: ListedRows<Person>,
): string {
  const value: unknown = form[field.value]
  const named = (ids: readonly (Id | null)[], options: ListedRows<Option>) =>
    ids
      .map((id) => nameIn(options, id))
      .filter(Boolean)
      .join(', ')

  switch (field.kind) {
    case 'date':
      return shownDate(value)
    case 'switch':
      return value ? 'Yes' : ''
    case 'person':
      return named([value as Id | null], people)
    case 'appraisers':
      return named(value as (Id | null)[], people)
    case 'record':
      return named([value as Id | null], lists[field.list])
    case 'records':
      return named(value as Id[], lists[field.list])
    case 'stores':
      return (value as StoreRow[]).map(({ name }) => name).join(', ')
    case 'phones':
      return (value as PhoneNumber[])
        .filter(({ number }) => number)
        .map(({ prefix, number }) => `${prefix} ${number}`)
        .join(', ')
    case 'picture':
      return ''
    default:
      return Array.isArray(value) ? value.join(', ') : String(value ?? '')
  }
}
