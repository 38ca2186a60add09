import { isBlank } from '@/kit/values/ids'
import type { EmployeeForm } from './employee-form'
import type { FieldSetting } from './field-settings'

export type FormMode = 'add' | 'edit' | 'view'

interface Mandatory {
  field: keyof EmployeeForm
  /** The field's name in the message, with its odd spaces. */
  name: string
  /** Set if a new employee can be saved without this field. */
  later?: true
  /** The tenant's setting that can hide the field. A hidden field cannot be missing. */
  setting?: FieldSetting
  /** Set for the reporting line, which the head of the organisation does not need. */
  line?: true
}

const MANDATORY: readonly Mandatory[] = [
  { field: 'name', name: 'Employee  Name' },
  { field: 'email', name: ' Email' },
  { field: 'empno', name: 'Employee  No' },
  { field: 'branch_id', name: 'Branch', later: true },
  { field: 'department_id', name: ' Department' },
  { field: 'designation_id', name: ' Designation' },
  { field: 'reporting_to', name: ' Reporting to', line: true },
  { field: 'appraisers', name: ' Appraiser  1', line: true },
  { field: 'reviewer', name: ' Reviewer', line: true },
  { field: 'effectivefrom', name: ' Effective From', later: true, setting: 'effective_from', line: true },
]

const asked = (mode: FormMode, isTop: boolean) =>
  MANDATORY.filter(({ later, line }) => (mode === 'edit' || !later) && !(isTop && line))

export const isMandatory = (field: keyof EmployeeForm, mode: FormMode, isTop: boolean) =>
  asked(mode, isTop).some((one) => one.field === field)

/** Returns the names of the mandatory fields that are still empty, in the order of the message. */
export const missingMandatory = (
  form: EmployeeForm,
  mode: FormMode,
  isOn: (setting?: FieldSetting) => boolean = () => true,
  isTop = false,
) =>
  asked(mode, isTop)
    .filter(({ setting }) => isOn(setting))
    .filter(({ field }) => isBlank(field === 'appraisers' ? form.appraisers[0] : form[field]))
    .map(({ name }) => name)
