/*
 * Builds the Planning menu, with plans and figures at the top and subgroups for reports and
 * set-up.
 */
import { anyProduct, group } from '../menu-items'

/**
 * Strategies are at `/set_strategy`, while `/strategy` opens Strategy groups, which has a code of
 * its own.
 */
export const planningMenu = group('Planning', [
  anyProduct('Business plan', '/business_plan', 'SCN_PLANNING'),
  anyProduct('Strategies', '/set_strategy', 'SCN_STRATEGY'),
  anyProduct('Budgets', '/budget', 'SCN_BUDGET'),
  anyProduct('Actuals', '/actual', 'SCN_ACTUAL'),
  group('Reports', [
    anyProduct('Business report', '/business_report', 'SCN_BUSINESS_REPORT'),
    anyProduct('Budget report', '/budget_report', 'SCN_BUDGET'),
    anyProduct('Actual report', '/actual_report', 'SCN_ACTUAL'),
  ]),
  group('Set-up', [
    anyProduct('Objectives', '/objective', 'SCN_OBJECTIVE'),
    anyProduct('Strategy groups', '/strategy', 'SCN_STRATEGY_GROUP'),
  ]),
])
