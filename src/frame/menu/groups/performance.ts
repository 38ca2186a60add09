/*
 * Builds the Performance menu, with subgroups for targets, appraisals, incentives and set-up, and
 * direct links to the org chart and development plans. Several pages share a screen code, such as
 * the four incentive entries with SCN_INCENTIVE_POLICY.
 */
import { group, performance } from '../menu-items'

/**
 * The name Customer_Target is more than a label. The menu filter uses it to choose the tenants
 * that see the item: its tests expect the item to be hidden for `acme` and shown for `pellix`,
 * while the same item under the name "Item" is shown for `acme`. A friendlier name here would
 * therefore change who sees it.
 */
export const performanceMenu = group('Performance', [
  group('KPIs and targets', [
    performance('Employee KPIs', '/employee_kpi', 'SCN_PMS_EMPLOYEE_KPI'),
    performance('Weightage', '/set_weightage', 'SCN_PMS_SET_WEIGHTAGE'),
    performance('Targets', '/set_target_ViewLanding', 'SCN_PMS_SET_TARGET'),
    performance('KPI updation', '/kpi_updation_landing', 'SCN_PMS_SET_TARGET'),
    performance('Customer_Target', '/customer_target', 'SCN_CUSTOMER_TARGET'),
    performance('Customer_Report', '/customer_report', 'SCN_CUSTOMER_TARGET_REPORT'),
  ]),
  group('Appraisal', [
    performance('Appraisals', '/appraisal', 'SCN_APPRAISAL_VIEW_APPRAISAL'),
    performance('Reportee ratings', '/reportees_rating_updates', 'SCN_APPRAISAL_VIEW_APPRAISAL'),
    performance('Appraisal trends', '/appraisal_trend', 'SCN_APPRISALTRENDREPORT'),
    performance('Appraisal cycle', '/appraisal_add', 'SCN_APPRAISAL_SET_APPRAISAL_CYCLE'),
  ]),
  group('Incentives', [
    performance('Incentive report', '/incentive_report_without_payout', 'SCN_INCENTIVE_POLICY'),
    performance('Pay-out report', '/incentive_payout_report', 'SCN_INCENTIVE_POLICY'),
    performance('Incentive policies', '/incentive_policy', 'SCN_INCENTIVE_POLICY'),
    performance('Incentive details', '/incentive_detail', 'SCN_INCENTIVE_POLICY'),
    performance('Pay-out frequency', '/payout_frequency', 'SCN_INCENTIVE_SET_FREQUENCY'),
    performance('Payroll', '/incentive', 'SCN_PAYROLL'),
  ]),
  performance('Org chart', '/org_chart', 'SCN_ORG_CHART'),
  performance('Development plans', '/idp', 'SCN_IDP'),
  group('Set-up', [
    performance('KPI library', '/kpi_additions', 'SCN_PMS_KPI_ADDITION'),
    performance('KPI types', '/kpi_type', 'SCN_KPI_TYPE'),
    performance('Target types', '/target_type', 'SCN_TARGET_TYPE'),
    performance('Performance ratings', '/performance_rating', 'SCN_PERFORMANCE_RATING'),
  ]),
])
