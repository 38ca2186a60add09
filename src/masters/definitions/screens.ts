import { organisationPlaces } from '@/frame/masters/groups/places'

/** Users who can see these lists may also edit them. */
const keptByReaders = { unasked: ['edit_screen', 'delete_screen'] } as const

/** The paths of the organisation's masters, and the rights that open them. */
export const organisationScreens = {
  branch: { code: 'SCN_BRANCH', places: organisationPlaces('branch', { forms: 'branch_mstr' }) },
  department: {
    code: 'SCN_DEPARTMENT',
    places: organisationPlaces('department', { forms: 'department_mstr' }),
  },
  subdepartment: {
    code: 'SCN_SUB_DEPARTMENT',
    places: organisationPlaces('subdepartment', { names: 'sub_department' }),
  },
  designation: {
    code: 'SCN_DESIGNATION',
    places: organisationPlaces('designation', { forms: 'designation_mstr' }),
  },
  region: { code: 'SCN_REGION', places: organisationPlaces('region') },
  division: { code: 'SCN_DIVISION', places: organisationPlaces('division') },
  subdivision: { code: 'SCN_SUB_DIVISION', places: organisationPlaces('subdivision') },
  category: { code: 'SCN_CATEGORY', places: organisationPlaces('category') },
  channel: { code: 'SCN_CHANNEL', places: organisationPlaces('channel') },
  subchannel: {
    code: 'SCN_SUB_CHANNEL',
    places: organisationPlaces('Subchannel', { forms: 'subchannel', names: 'subchannel' }),
  },
  segment: { code: 'SCN_SEGMENT', places: organisationPlaces('segment', { forms: 'segment_mstr' }) },
  store: { code: 'SCN_STORE', places: organisationPlaces('store') },
  uom: { code: 'SCN_UOM', places: organisationPlaces('uom') },
  jewellery: { code: 'SCN_JEWELLERY', places: organisationPlaces('jewellery') },
  kpiType: { code: 'SCN_KPI_TYPE', ...keptByReaders, places: organisationPlaces('kpi_type') },
  targetType: { code: 'SCN_TARGET_TYPE', ...keptByReaders, places: organisationPlaces('target_type') },
  businessFunction: { code: 'SCN_FUNCTION', places: organisationPlaces('function') },
  competency: { code: 'SCN_COMPETENCIES', places: organisationPlaces('competencies') },
  skillsGroup: {
    code: 'SCN_SKILLS_GROUP',
    places: organisationPlaces('skillsgroup', { names: 'skills_group' }),
  },
}
