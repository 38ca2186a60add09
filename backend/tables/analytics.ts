/*
 * Declares the tables for synced data, dashboards and stock figures. They are plain declarations
 * that index.ts spreads into the schema under these keys. All of them except `sales_stock` are
 * marked `closed`.
 */
import { table } from '../engine/schema'

/**
 * `production` names a screen as well as being closed, so don't read `screen` as a sign that a
 * table is open.
 */
export const analytics = {
  analytics_users: table('user_name email token sub_domain client industry[] product_code', {
    common: true,
    closed: true,
  }),
  sync_datas: table('sub_domain flag table_name record_id count max_date dataset[]', { closed: true }),
  form_sync_datas: table('sub_domain table_name count column_dataset dataset[]', { closed: true }),
  overall_datasets: table('sub_domain overall_dataset[]', { closed: true }),
  collections: table('collectionName row', { closed: true }),
  production: table(
    `
    uccname order_dt o name pcs wt jn design_no bara gala ir_date deliv tarwt mnth finyr category
    company division branch segment client_name_as_per_sales emloyee_name
  `,
    { closed: true, screen: 'SCN_JEWELLERY_DASHBOARD' },
  ),
  sales_stock: table(`
    branch division sub_division category segment product sub_product sub_category design design_cls
    range month sale_pcs sale_value sale_grwt stk_pcs stock_value stk_grwt wrk_pcs
  `),
}
