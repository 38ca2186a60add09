import { isBlank } from '@/kit/values/ids'
import type { EmployeeForm } from './employee-form'
import type { FieldSetting } from './field-settings'

export type FormMode = 'add' | 'edit' | 'view'

interface Mandatory {
  field: keyof EmployeeForm
  /** How the alert names the field, blanks included. */
  name: string
  /** A new employee may do without it. */
  later?: true
  /** The tenant's switch that hides the field: nobody could fill it then. */
  setting?: FieldSetting
}

const MANDATORY: readonly Mandatory[] = [
  { field: 'name', name: 'Employee  Name' },
  { field: 'email', name: ' Email' },
  { field: 'empno', name: 'Employee  No' },
  { field: 'branch_id', name: 'Branch', later: true },
  { field: 'department_id', name: ' Department' },
  { field: 'designation_id', name: ' Designation' },
  { field: 'reporting_to', name: ' Reporting to' },
  { field: 'appraisers', name: ' Appraiser  1' },
  { field: 'reviewer', name: ' Reviewer' },
  { field: 'effectivefrom', name: ' Effective From', later: true, setting: 'effective_from' },
]

const asked = (mode: FormMode) => MANDATORY.filter(({ later }) => mode === 'edit' || !later)

export const isMandatory = (field: keyof EmployeeForm, mode: FormMode) =>
  asked(mode).some((one) => one.field === field)

/** The names of the mandatory fields that are still empty, in the order of the alert. */
export const missingMandatory = (
  form: EmployeeForm,
  mode: FormMode,
  isOn: (setting?: FieldSetting) => boolean = () => true,
) =>
  asked(mode)
    .filter(({ setting }) => isOn(setting))
    .filter(({ field }) => isBlank(field === 'appraisers' ? form.appraisers[0] : form[field]))
    .map(({ name }) => name)
