import { $api } from '@/frame/requests/http'
import { useActiveRecords, useRecordList } from '@/frame/requests/record-list'
import type { QuickAddForm } from '@/kit/fields/QuickAddPick.vue'
import { requires } from '@/kit/fields/required'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { lazyComponent } from '@/kit/requests/lazy-component'
import { path } from '@/kit/requests/path'
import { readOnce } from '@/kit/requests/read-once'
import { isUnfilled, sameId, type Id } from '@/kit/values/ids'
import type { ApprovedCustomer } from '../../customers/approved-customers'
import { proposedReference } from '../reference'
import { groupsOfDrive, groupsOfLift, type AttributeGroup } from './attributes'
import { classForm } from './class-forms'
import type { Lift, LiftBody, LiftField, LiftFields } from './lift'

const MasterAddDialog = lazyComponent(() => import('../../masters/MasterAddDialog.vue'))

/** A field that can be required. The policy is part of the scope of work. */
export type NeededField = LiftField | 'policy_id'

/** How the lift's own data is saved. */
export interface FirstStep {
  /** Runs before the lift is saved; `sends` returns the entries that it uses. */
  before?: (customers: ListedRows<ApprovedCustomer>) => unknown
  sends?: () => unknown
  /** Returns the fields to save, given the latest saved state of the lift. */
  record: (body: LiftBody, now: Lift) => object
  /** Runs once the lift is saved. */
  after?: () => void
}

/** The differences between the pages for a lift, which share one form. */
export interface LiftMode {
  /** Whether the lift is a copy that still needs its place. */
  isCopy?: boolean
  /** The required fields of the first two steps. */
  required: readonly NeededField[]
  /** Whether the lift can be saved without a required field. */
  mayLack?: (field: NeededField) => boolean
  /** Fields that are read-only at first, as long as they have a value. */
  locked: readonly LiftField[]
  /** Fields that are neither shown nor saved. */
  absent: readonly LiftField[]
  /** The fields that update the age of the lift when they change. */
  ages: readonly LiftField[]
  /** How the reference is handled. If `isKept` is false, the user can try one out, but it is not saved. */
  reference: { isKept: boolean; hint: string; next: () => Promise<string> }
  /** Returns the records of a table as options for the technical data. */
  master: (table: string) => ListedRows<unknown>
  /** The form that adds a missing operation type. */
  operationTypes: { form: QuickAddForm; formProps?: Record<string, unknown>; closeEvent: string }
  shownGroups: (groups: readonly AttributeGroup[], drive: Id | null) => readonly AttributeGroup[]
  first: FirstStep
  /** Returns why the lift can no longer be saved, given its latest saved state. */
  obstacle?: (now: Lift) => string | false
  /**
   * The button that saves all steps at once. Values that were always missing are required only if in `needs`.
   */
  whole?: FirstStep & { text: string; needs?: readonly NeededField[] }
  /** Returns the customer of the lift after the first step is saved. */
  customerOf: (form: LiftFields) => Id | null
  texts: Record<'lift' | 'scope' | 'history', { saved: string; failed: string }>
  /** How long the last message can be read before the page closes, in milliseconds. */
  lingers: number
}

type Rules = ((value: unknown) => true | string)[]
const rulesMade = new WeakMap<LiftMode, Partial<Record<NeededField, Rules>>>()

/**
 * Returns the rules for a field, depending on whether the mode requires it. They are created once, because new
 * ones would redraw the field each time.
 */
export function rulesOf(mode: LiftMode, field: NeededField, message = 'Required Field'): Rules {
  const { required, mayLack } = mode
  const made = rulesMade.get(mode) ?? {}
  rulesMade.set(mode, made)
  return (made[field] ??= required.includes(field)
    ? [requires((value: unknown) => !isUnfilled(value) || mayLack?.(field) || message)]
    : [])
}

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
    next: async () => proposedReference(Number((await $api.get('tpn_number')).data.data.cnt)),
  },
  master: (table) => useActiveRecords<unknown>(table),
  operationTypes: { form: classForm('OperationTypeAdd'), closeEvent: 'formClose' },
  shownGroups: groupsOfDrive,
  first: { record: (body) => body },
  customerOf: ({ customer_id }) => customer_id,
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

/** Leaves out the reference, which never changes once a lift is saved. */
const withoutReference = (body: object, ...fields: readonly string[]) =>
  without(body, 'reference_type', 'reference_type_value', ...fields)

export const editMode = (): LiftMode => ({
  required: [...STORED, ...HANDOVER, 'policy_id'],
  locked: ['branch_id', 'building_id', 'block_id', 'location', 'route_no'],
  absent: [],
  ages: ['reference_type', 'year_of_installation', 'cust_handover_date'],
  reference: {
    isKept: false,
    hint: 'Changes to this number will not be saved',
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
  shownGroups: groupsOfLift,
  first: { record: (body) => withoutReference(body) },
  customerOf: ({ customer_id }) => customer_id,
  whole: {
    text: 'Save',
    record: (body, now) =>
      sameId(body.cus_lift_type, now.cus_lift_type)
        ? withoutReference(body, 'cus_lift_type')
        : withoutReference(body),
  },
  texts: {
    lift: { saved: 'Lift Details Updated successfully', failed: 'Error while updating Lift Details.' },
    scope: { saved: 'Scope of work details updated', failed: '' },
    history: { saved: 'Job history updated', failed: 'Error while updating Lift Details.' },
  },
  lingers: 0,
})

/** Returns the mode for a copied lift, which still needs a place. */
export function copyMode(): LiftMode {
  const edit = editMode()
  return { ...edit, isCopy: true, locked: ['branch_id'], whole: { ...edit.whole!, needs: STORED } }
}
