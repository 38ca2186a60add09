import { analytics, group } from '../menu-items'

export const dashboardMenu = group('Dashboards', [
  analytics('Analytics', '/analytics_handover', 'SCN_ANALYTICS'),
  analytics('Dashboard', '/dashboard_landing', 'SCN_JEWELLERY_DASHBOARD'),
  analytics('Sales and stock kzm', '/sales_stock_kzm', 'SCN_SALES_DASHBOARD'),
  analytics('Sales and stock Hestrel', '/sales_stock_hestrel', 'SCN_SALES_DASHBOARD_HESTREL'),
])
