/**
 * Holds the screen codes, paths and route names of services and their categories. Routes and list
 * definitions both read them here, so the two cannot differ.
 */
export const serviceCategoryScreens = {
  code: 'SCN_SERVICE_CATEGORY',
  places: {
    landing: { path: '/servicecategory', name: 'service_category_landing' },
    add: { path: '/servicecategory/add', name: 'service_category_add' },
    edit: { path: '/servicecategory/edit/:id', name: 'edit_service_category_page' },
  },
}

export const serviceScreens = {
  code: 'SCN_SERVICE',
  places: {
    landing: { path: '/service', name: 'service_landing' },
    add: { path: '/service/add', name: 'add_service_page' },
    edit: { path: '/service/edit/:id', name: 'edit_service_page' },
  },
}
