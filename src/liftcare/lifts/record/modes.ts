import { $api } from '@/frame/requests/http'
import { useActiveRecords, useRecordList } from '@/frame/requests/record-list'
import type { QuickAddForm } from '@/kit/fields/QuickAddPick.vue'
import { requires } from '@/kit/fields/required'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { lazyComponent } from '@/kit/requests/lazy-component'
import { path } from '@/kit/requests/path'
import { readOnce } from '@/kit/requests/read-once'
import { isBlank, type Id } from '@/kit/values/ids'
import { proposedReference } from '../reference'
import { groupsOfDrive, type AttributeGroup } from './attributes'
import { classForm } from './class-forms'
import type { Lift, LiftBody, LiftField, LiftFields } from './lift'

const MasterAddDialog = lazyComponent(() => import('../../masters/MasterAddDialog.vue'))

/** The policy belongs to the scope of work. */
export type NeededField = LiftField | 'policy_id'

/** How the lift's own data are stored. */
export interface FirstStep {
  /** What has to be done before, and what that sends. */
  before?: () => unknown
  sends?: () => unknown
  /** What is written of them. */
  record: (body: LiftBody) => object
}

/** What tells the pages of a lift apart: they share one form. */
export interface LiftMode {
  /** What the first two steps cannot do without. */
  required: readonly NeededField[]
  /** Whether the lift may be saved without it all the same. */
  mayLack?: (field: NeededField) => boolean
  /** Only shown at first, as long as they hold something. */
  locked: readonly LiftField[]
  /** Neither shown nor written. */
  absent: readonly LiftField[]
  /** The age that is shown follows from them. */
  ages: readonly LiftField[]
  /** The reference of a stored lift is only tried out. */
  reference: { isKept: boolean; hint: string; next: () => Promise<string> }
  /** The records of a list that technical data are chosen from. */
  master: (table: string) => ListedRows<unknown>
  /** How a missing operation type is added. */
  operationTypes: { form: QuickAddForm; formProps?: Record<string, unknown>; closeEvent: string }
  shownGroups: (groups: readonly AttributeGroup[], drive: Id | null) => readonly AttributeGroup[]
  first: FirstStep
  /** Why the lift, as it stands now, can be saved no longer. */
  obstacle?: (now: Lift) => string | false
  /** The button that saves all steps at once. What a lift has lacked all along holds it up only where it `needs` that. */
  whole?: FirstStep & { text: string; needs?: readonly NeededField[] }
  /** Whose lift it is once the first step is saved. */
  customerOf: (form: LiftFields) => Id | null
  /** Names the lift beside its answers. */
  owner: (lift_id: Id) => object
  texts: Record<'lift' | 'scope' | 'history', { saved: string; failed: string }>
  /** How long its last message is read before the page goes, in milliseconds. */
  lingers: number
}

/** The rules of a field: what the mode requires, in the words of the field. */
export const rulesOf = ({ required, mayLack }: LiftMode, field: NeededField, message = 'Required Field') =>
  required.includes(field)
    ? [requires((value: unknown) => !isBlank(value) || mayLack?.(field) || message)]
    : []

export const without = (body: object, ...fields: readonly string[]) =>
  Object.fromEntries(Object.entries(body).filter(([field]) => !fields.includes(field)))

const STORED: LiftField[] = ['customer_id', 'route_no', 'building_id', 'branch_id', 'area_id', 'location']
const HANDOVER: LiftField[] = [
  'sales_tcv',
  'maintenance_takeover_date',
  'material_delivery_date',
  'cust_handover_date',
]

export const addMode = (): LiftMode => ({
  required: [
    ...STORED,
    ...HANDOVER,
    'drive_type_id',
    'highway_landing_type_id',
    'block_id',
    'lift_category_id',
    'reference_type_value',
    'policy_id',
  ],
  locked: [],
  absent: [],
  ages: ['reference_type', 'year_of_installation', 'cust_handover_date'],
  reference: {
    isKept: true,
    hint: '',
    next: async () => proposedReference((await $api.get('tpn_number')).data.data.cnt),
  },
  master: (table) => useActiveRecords<unknown>(table),
  operationTypes: { form: classForm('OperationTypeAdd'), closeEvent: 'formClose' },
  shownGroups: groupsOfDrive,
  first: { record: (body) => body },
  customerOf: ({ customer_id }) => customer_id,
  owner: () => ({}),
  texts: {
    lift: { saved: 'Lift Updated successfully', failed: '' },
    scope: {
      saved: 'Scope of work details updated successfully',
      failed: 'Error while updating scope of work.',
    },
    history: { saved: 'Job history details created', failed: '' },
  },
  lingers: 1500,
})

/** Saves never change the reference of a stored lift. */
const withoutReference = (body: object, ...fields: readonly string[]) =>
  without(body, 'reference_type', 'reference_type_value', ...fields)

export const editMode = (): LiftMode => ({
  required: [...STORED, ...HANDOVER, 'policy_id'],
  locked: ['branch_id', 'building_id', 'block_id', 'location', 'route_no'],
  absent: [],
  ages: ['reference_type', 'year_of_installation', 'cust_handover_date'],
  reference: {
    isKept: false,
    hint: 'This will not be saved',
    next: readOnce(async () => String((await $api.post('tpn_number', {})).data.data.id)),
  },
  master: (table) => useRecordList<unknown>(path`${table}?active=true`),
  operationTypes: {
    form: MasterAddDialog,
    formProps: {
      formData: {
        title: 'Operation Type',
        route: 'operation_type',
        fieldName: 'name',
        validateRoute: 'validate_operation_type',
        validateFlag: 'route',
      },
    },
    closeEvent: 'closeDialog',
  },
  shownGroups: (groups) => groups,
  first: { record: (body) => withoutReference(body) },
  customerOf: ({ customer_id }) => customer_id,
  whole: { text: 'Save', record: (body) => withoutReference(body, 'cus_lift_type') },
  owner: (lift_id) => ({ lift_id }),
  texts: {
    lift: { saved: 'Lift Details Updated successfully', failed: 'Error while updating Lift Details.' },
    scope: { saved: 'Scope of work details updated', failed: '' },
    history: { saved: 'Job history updated', failed: 'Error while updating Lift Details.' },
  },
  lingers: 0,
})

/** A copy still has to find its place. */
export function copyMode(): LiftMode {
  const edit = editMode()
  return { ...edit, locked: ['branch_id'], whole: { ...edit.whole!, needs: STORED } }
}
