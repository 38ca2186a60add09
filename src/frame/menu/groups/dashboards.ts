/*
 * Builds the Dashboards menu as one flat group of four links, each with its own address and screen
 * code.
 */
import { anyProduct, group } from '../menu-items'

export const dashboardMenu = group('Dashboards', [
  anyProduct('Analytics', '/analytics_handover', 'SCN_ANALYTICS'),
  anyProduct('Dashboard', '/dashboard_landing', 'SCN_JEWELLERY_DASHBOARD'),
  anyProduct('Sales and stock kzm', '/sales_stock_kzm', 'SCN_SALES_DASHBOARD'),
  anyProduct('Sales and stock Hestrel', '/sales_stock_hestrel', 'SCN_SALES_DASHBOARD_HESTREL'),
])
