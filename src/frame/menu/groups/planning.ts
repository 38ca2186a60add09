import {
  mdiCashCheck,
  mdiCashRegister,
  mdiChartBar,
  mdiChartBoxOutline,
  mdiChartTimelineVariant,
  mdiCogOutline,
  mdiFlagOutline,
  mdiGroup,
  mdiNotebookEditOutline,
  mdiStrategy,
} from '@mdi/js'
import { group, planning } from '../menu-items'

export const planningMenu = group('Planning', mdiStrategy, [
  planning('Business plan', mdiNotebookEditOutline, '/business_plan', 'SCN_PLANNING'),
  planning('Strategies', mdiStrategy, '/set_strategy', 'SCN_STRATEGY'),
  planning('Budgets', mdiCashRegister, '/budget', 'SCN_BUDGET'),
  planning('Actuals', mdiCashCheck, '/actual', 'SCN_ACTUAL'),
  group('Reports', mdiChartBoxOutline, [
    planning('Business report', mdiChartBar, '/business_report', 'SCN_BUSINESS_REPORT'),
    planning('Budget report', mdiChartBoxOutline, '/budget_report', 'SCN_BUDGET'),
    planning('Actual report', mdiChartTimelineVariant, '/actual_report', 'SCN_ACTUAL'),
  ]),
  group('Set-up', mdiCogOutline, [
    planning('Objectives', mdiFlagOutline, '/objective', 'SCN_OBJECTIVE'),
    planning('Strategy groups', mdiGroup, '/strategy', 'SCN_STRATEGY_GROUP'),
  ]),
])
