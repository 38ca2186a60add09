import { mdiChartAreaspline, mdiDiamondStone, mdiViewDashboardOutline } from '@mdi/js'
import { analytics, group } from '../menu-items'

export const dashboardMenu = group('Dashboards', mdiViewDashboardOutline, [
  analytics('Analytics', mdiChartAreaspline, '/analytics_handover', 'SCN_ANALYTICS'),
  analytics('Dashboard', mdiViewDashboardOutline, '/dashboard_landing', 'SCN_JEWELLERY_DASHBOARD'),
  analytics('Sales and stock kzm', mdiDiamondStone, '/sales_stock_kzm', 'SCN_SALES_DASHBOARD'),
  analytics(
    'Sales and stock Hestrel',
    mdiDiamondStone,
    '/sales_stock_hestrel',
    'SCN_SALES_DASHBOARD_HESTREL',
  ),
])
