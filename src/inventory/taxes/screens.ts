/** Addresses of the screens for HSN codes, with the screen code of their permissions. */
export const hsCodeScreens = {
  code: 'SCRN_HS_CODE',
  places: {
    landing: { path: '/hs_code_landing', name: 'hs_code_landing' },
    form: { path: '/hs_code_landing/add_edit', name: 'hs_code_add_edit', id: 'hs_code_id' },
  },
}

export const taxRateScreens = {
  code: 'SCRN_TAX_RATE',
  places: {
    landing: { path: '/tax_rate', name: 'tax_rate_landing' },
    add: { path: '/tax_rate/add', name: 'tax_rate_add' },
    edit: { path: '/tax_rate/edit/:id', name: 'tax_rate_edit' },
  },
}
