import type { MasterScreens } from '@/frame/masters/master-screens'

/** Returns the page of a list whose forms open in dialogs. */
const listAt = (name: string): MasterScreens['places'] => ({ landing: { path: `/${name}`, name } })

const withAddPage = (name: string): MasterScreens['places'] => ({
  ...listAt(name),
  add: { path: `/${name}_add`, name: `${name}_add` },
})

/** Every platform user can add to the template library and edit it. Only inactivating needs a right. */
export const libraryRights = { code: 'COMMON_SCN_LIBRARY', unasked: ['add_screen', 'edit_screen'] } as const

/** The pages of the platform owner's lists, each with the screen code that decides who may do what. */
export const platformScreens = {
  industry: { code: 'COMMON_SCN_INDUSTRY', places: listAt('Industry') },
  serviceCategory: { code: 'COMMON_SCN_SERVICE_CATEGORY', places: listAt('tkt_service_category') },
  product: { code: 'COMMON_SCN_PRODUCT', places: listAt('product') },
  asset: { code: 'COMMON_SCN_ASSETS', places: listAt('Assets') },
  userType: { code: 'COMMON_SCN_USER_TYPE', places: listAt('user_type') },
  commonUser: {
    code: 'COMMON_SCN_USERS',
    places: {
      landing: { path: '/Common_user', name: 'Common_user' },
      add: { path: '/Common_user_add', name: 'Common_user_add' },
      edit: { path: '/Common_user_edit/:id', name: 'Common_user_edit' },
    },
  },
  feature: {
    code: 'COMMON_SCN_FEATURE',
    places: {
      landing: { path: '/feature', name: 'feature_landing' },
      add: { path: '/feature/add', name: 'feature_add' },
      edit: { path: '/feature/edit/:id', name: 'feature_edit' },
    },
  },
  designation: { ...libraryRights, places: withAddPage('admin_desig_landing') },
  department: { ...libraryRights, places: withAddPage('admin_dept_landing') },
  businessFunction: { ...libraryRights, places: withAddPage('admin_function_landing') },
  skillsGroup: { ...libraryRights, places: listAt('admin_skills_group') },
}

/** For lists without a page of their own, which other pages open in a dialog. */
export const libraryScreens = { ...libraryRights, places: listAt('checklist_Template_page') }
