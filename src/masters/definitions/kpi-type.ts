/*
 * Describes the master of KPI types: list, export, two forms and an upload, each built on the name
 * alone. The result also feeds `quickAddForm` for adding a type from another page.
 */
import { column, form, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { organisationMaster, othersOfSameName, sameName } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

/**
 * The export sets its own columns and so has no serial number, unlike that of the stores. Adding
 * and editing use separate lookup addresses, and their fields are written out twice because the
 * placeholders differ in case.
 */
export const kpiType = organisationMaster({
  title: 'KPI types',
  one: 'KPI type',
  table: 'kpi_type',
  ...organisationScreens.kpiType,
  columns: [column('Name', 'name')],
  export: { file: 'KPI types', columns: [column('Name', 'name')] },
  add: form({
    heading: 'Add Kpi Type',
    fields: [text('name', 'Kpi Type', { placeholder: 'Kpi Type', required: 'Type is required' })],
    check: sameName('validate_kpi_type'),
    taken: 'KPI Type Already Exist',
    stepsBack: 'always',
    report: idOr('saveType', 'closeDialog'),
  }),
  edit: form({
    heading: 'Edit Kpi Type',
    fields: [text('name', 'Kpi Type', { placeholder: 'kpi Type', required: 'Type is required' })],
    check: othersOfSameName('validate_kpi_type_edit'),
    taken: 'KPI Type Already Exist',
  }),
  upload: {
    columns: [{ heading: 'Name', field: 'name', required: true }],
    address: 'kpi_type_upload',
    taken: ' KpiType already exist  ',
    done: ' KpiType uploaded successfully  ',
  },
})

export const KpiTypeAdd = quickAddForm(kpiType)
