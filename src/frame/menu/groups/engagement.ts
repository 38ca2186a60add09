/*
 * Builds the menu for customers and visits. Walk-ins, visits and surveys are linked directly, and
 * subgroups hold leads, reports, customer lists and campaigns.
 */
import { anyProduct, group } from '../menu-items'

/**
 * Some pages share a screen code: SCN_VISITS is on both Visits and Visit log, and SCN_LEADS on
 * both Leads and Lead sources. Only the address tells such entries apart.
 */
export const engagementMenu = group('Customers and visits', [
  anyProduct('Walk-ins', '/walkin/landing', 'SCN_WALKINS'),
  anyProduct('Visits', '/visits/landing', 'SCN_VISITS'),
  anyProduct('Visit log', '/logvisit', 'SCN_VISITS'),
  anyProduct('Surveys', '/survey', 'SCN_SURVEY'),
  group('Leads and accounts', [
    anyProduct('Leads', '/lead_landing', 'SCN_LEADS'),
    anyProduct('Accounts', '/crm/landing', 'SCN_CRM_ACCOUNTS'),
    anyProduct('Lead sources', '/lead_source/landing', 'SCN_LEADS'),
  ]),
  group('Reports', [
    anyProduct('Walk-in report', '/walkin/report', 'SCN_WLK_RPRT'),
    anyProduct('Walk-in feedback', '/walkin/feedback', 'SCN_WLKN_FEEDBACK_RPRT'),
    anyProduct('Survey reports', '/survey/reports', 'SCN_SURVEY_REPORTS'),
  ]),
  group('Customers and visit types', [
    anyProduct('Customers', '/customer', 'SCN_VISIT_CUSTOMER'),
    anyProduct('Visit types', '/visittype', 'SCN_VISIT_TYPE'),
    anyProduct('Purposes of meeting', '/PurposeOfMeeting', 'SCN_VISIT_POM'),
  ]),
  group('Occasions and campaigns', [
    anyProduct('Occasions', '/occasion/landing', 'SCN_WALKIN_OCCASION'),
    anyProduct('Campaigns', '/campaign/landing', 'SCN_WALKIN_CAMPAIGN'),
  ]),
])
