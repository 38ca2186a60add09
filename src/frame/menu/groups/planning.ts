import { group, planning } from '../menu-items'

export const planningMenu = group('Planning', [
  planning('Business plan', '/business_plan', 'SCN_PLANNING'),
  planning('Strategies', '/set_strategy', 'SCN_STRATEGY'),
  planning('Budgets', '/budget', 'SCN_BUDGET'),
  planning('Actuals', '/actual', 'SCN_ACTUAL'),
  group('Reports', [
    planning('Business report', '/business_report', 'SCN_BUSINESS_REPORT'),
    planning('Budget report', '/budget_report', 'SCN_BUDGET'),
    planning('Actual report', '/actual_report', 'SCN_ACTUAL'),
  ]),
  group('Set-up', [
    planning('Objectives', '/objective', 'SCN_OBJECTIVE'),
    planning('Strategy groups', '/strategy', 'SCN_STRATEGY_GROUP'),
  ]),
])
