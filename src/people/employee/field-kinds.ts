import type { Component } from 'vue'
import type { EmployeeForm } from './employee-form'
import type { FieldSetting } from './field-settings'
import type { FormMode } from './mandatory'
import type { ListName } from './use-employee-lists'

/** The form that adds a missing record to a pick list. */
export interface QuickAdd {
  form: Component
  adds: string
  /** The screen for which the user needs the right to add records. Without it, the plus button is hidden. */
  code: string
  closeEvent: string
  savedEvent?: string
}

export interface FieldPlace {
  value: keyof EmployeeForm
  label: string
  /** The tenant's setting that shows or hides the field. */
  setting?: FieldSetting
  /** Modes in which the field is shown. Default: all. */
  modes?: readonly FormMode[]
  /** A switch that must be on before the field is shown. */
  after?: keyof EmployeeForm
  /** Returns true if the value is valid, or else the message under the field. */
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
  /** Whether the section is collapsed at first. */
  folded?: boolean
}

export interface FormTab {
  key: string
  title: string
  sections: readonly Section[]
  /** The tab is shown only to tenants that use this product. */
  product?: string
}
