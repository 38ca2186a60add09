/*
 * Builds the column definitions for lists of contacts. The caller's options decide how the
 * building is shown, which flags get a column and whether there is one for actions.
 */
import type { Column } from '@/kit/lists/record-rows'
import { shownDate } from '@/kit/values/dates'
import type { Contact, ContactFlag } from './contact'

export const FLAGS: Record<ContactFlag, string> = {
  billing_contact: 'Billing Contact',
  primary_contact: 'Primary Contact',
}

interface Choices {
  /** The building, if all listed contacts belong to the same one. */
  own?: { name: string }
  /**
   * Each flag adds a column after the dates, in this order, with its heading from `FLAGS`.
   */
  flags: readonly ContactFlag[]
  readonly?: boolean
  designationOf(contact: Contact): string | undefined
}

const inBuilding: Column<Contact>[] = [
  {
    text: 'Building Code',
    value: 'building_code',
    // With `||`, an empty code is shown as a dash too, not only a missing one.
    format: (_, { building }) => building?.building_code || '-',
  },
  {
    text: 'Building Name',
    value: 'buildingname',
    format: (_, { building }) => building?.buildingname || '-',
  },
]

/** Returns the columns for a list of contacts. */
export const contactColumns = ({ own, flags, readonly, designationOf }: Choices): Column<Contact>[] => [
  ...(own
    ? [
        {
          text: 'Building Name',
          value: 'buildingname',
          // A contact that carries its building shows name and code, such as "Tower-B7" for
          // "Tower" and "B7". Without one, the cell falls back to the name in `own`.
          format: (_: unknown, { building }: Contact) =>
            building ? `${building.buildingname}-${building.building_code}` : own.name,
        },
      ]
    : inBuilding),
  { text: 'Name', value: 'name', lead: true },
  { text: 'Designation', value: 'designation', format: (_, contact) => designationOf(contact) ?? '' },
  { text: 'Contact', value: 'contact', contact: 'phone' },
  { text: 'Email', value: 'email', contact: 'email' },
  { text: 'From', value: 'periodfrom', format: shownDate },
  { text: 'To', value: 'periodto', format: shownDate },
  ...flags.map((value) => ({ text: FLAGS[value], value })),
  ...(readonly ? [] : [{ text: 'Actions', value: 'actions' }]),
]
