/**
 * Holds the page codes, paths and route names from which `crmRoutes` is built. Both edit paths
 * take the record's id as `:id`.
 */
export const accountScreens = {
  code: 'SCN_CRM_ACCOUNTS',
  places: {
    landing: { path: '/crm/landing', name: 'crm_landing' },
    add: { path: '/crm/add', name: 'crm_account_add' },
    edit: { path: '/crm/edit/:id', name: 'crm_account_edit' },
  },
}

export const leadScreens = {
  code: 'SCN_LEADS',
  places: {
    landing: { path: '/lead_landing', name: 'lead_landing' },
    add: { path: '/lead_add', name: 'lead_add' },
    edit: { path: '/lead_edit/:id', name: 'lead_edit' },
  },
}
