import type { Component } from 'vue'
import type { EmployeeForm } from './employee-form'
import type { FieldSetting } from './field-settings'
import type { FormMode } from './mandatory'
import type { ListName } from './use-employee-lists'

/** The form that adds a missing record to a pick list. */
export interface QuickAdd {
  form: Component
  adds: string
  /** Screen whose right to add shows the plus icon. */
  code: string
  closeEvent: string
  savedEvent?: string
}

export interface FieldPlace {
  value: keyof EmployeeForm
  label: string
  /** The tenant's switch that shows or hides the field. */
  setting?: FieldSetting
  /** Only these forms have the field. */
  modes?: readonly FormMode[]
  /** Shows once this field is switched on. */
  after?: keyof EmployeeForm
  /** What is entered has to be so: true, or the message under the field. */
  rule?: (value: unknown) => true | string
}

export type Field = FieldPlace &
  (
    | { kind: 'text' | 'date' | 'switch' | 'person' | 'appraisers' | 'phones' | 'picture' | 'stores' }
    | { kind: 'words'; words: readonly string[]; multiple?: boolean }
    | { kind: 'record' | 'records'; list: ListName; quickAdd?: QuickAdd }
  )

export interface Section {
  title: string
  fields: readonly Field[]
  /** Opens on demand. */
  folded?: boolean
}

export interface FormTab {
  key: string
  title: string
  sections: readonly Section[]
  /** Only for tenants with this product. */
  product?: string
}
