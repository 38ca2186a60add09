import { engagement, group } from '../menu-items'

export const engagementMenu = group('Customers and visits', [
  engagement('Walk-ins', '/walkin/landing', 'SCN_WALKINS'),
  engagement('Visits', '/visits/landing', 'SCN_VISITS'),
  engagement('Visit log', '/logvisit', 'SCN_VISITS'),
  engagement('Surveys', '/survey', 'SCN_SURVEY'),
  group('Leads and accounts', [
    engagement('Leads', '/lead_landing', 'SCN_LEADS'),
    engagement('Accounts', '/crm/landing', 'SCN_CRM_ACCOUNTS'),
    engagement('Lead sources', '/lead_source/landing', 'SCN_LEADS'),
  ]),
  group('Reports', [
    engagement('Walk-in report', '/walkin/report', 'SCN_WLK_RPRT'),
    engagement('Walk-in feedback', '/walkin/feedback', 'SCN_WLKN_FEEDBACK_RPRT'),
    engagement('Survey reports', '/survey/reports', 'SCN_SURVEY_REPORTS'),
  ]),
  group('Customers and visit types', [
    engagement('Customers', '/customer', 'SCN_VISIT_CUSTOMER'),
    engagement('Visit types', '/visittype', 'SCN_VISIT_TYPE'),
    engagement('Purposes of meeting', '/PurposeOfMeeting', 'SCN_VISIT_POM'),
  ]),
  group('Occasions and campaigns', [
    engagement('Occasions', '/occasion/landing', 'SCN_WALKIN_OCCASION'),
    engagement('Campaigns', '/campaign/landing', 'SCN_WALKIN_CAMPAIGN'),
  ]),
])
