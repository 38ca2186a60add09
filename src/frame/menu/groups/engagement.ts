import {
  mdiAccountArrowRightOutline,
  mdiAccountBoxMultipleOutline,
  mdiAccountBoxOutline,
  mdiAccountSearchOutline,
  mdiBullhornOutline,
  mdiBullseyeArrow,
  mdiCalendarAccountOutline,
  mdiChartBoxOutline,
  mdiCommentQuestionOutline,
  mdiDomain,
  mdiHandshakeOutline,
  mdiNotebookOutline,
  mdiPartyPopper,
  mdiPoll,
  mdiShapeOutline,
  mdiTableEye,
  mdiWalk,
} from '@mdi/js'
import { engagement, group } from '../menu-items'

export const engagementMenu = group('Customers and visits', mdiHandshakeOutline, [
  engagement('Walk-ins', mdiWalk, '/walkin/landing', 'SCN_WALKINS'),
  engagement('Visits', mdiCalendarAccountOutline, '/visits/landing', 'SCN_VISITS'),
  engagement('Visit log', mdiNotebookOutline, '/logvisit', 'SCN_VISITS'),
  engagement('Surveys', mdiPoll, '/survey', 'SCN_SURVEY'),
  group('Leads and accounts', mdiAccountArrowRightOutline, [
    engagement('Leads', mdiAccountArrowRightOutline, '/lead_landing', 'SCN_LEADS'),
    engagement('Accounts', mdiDomain, '/crm/landing', 'SCN_CRM_ACCOUNTS'),
    engagement('Lead sources', mdiAccountSearchOutline, '/lead_source/landing', 'SCN_LEADS'),
  ]),
  group('Reports', mdiChartBoxOutline, [
    engagement('Walk-in report', mdiTableEye, '/walkin/report', 'SCN_WLK_RPRT'),
    engagement('Walk-in feedback', mdiCommentQuestionOutline, '/walkin/feedback', 'SCN_WLKN_FEEDBACK_RPRT'),
    engagement('Survey reports', mdiPoll, '/survey/reports', 'SCN_SURVEY_REPORTS'),
  ]),
  group('Customers and visit types', mdiAccountBoxMultipleOutline, [
    engagement('Customers', mdiAccountBoxOutline, '/customer', 'SCN_VISIT_CUSTOMER'),
    engagement('Visit types', mdiShapeOutline, '/visittype', 'SCN_VISIT_TYPE'),
    engagement('Purposes of meeting', mdiBullseyeArrow, '/PurposeOfMeeting', 'SCN_VISIT_POM'),
  ]),
  group('Occasions and campaigns', mdiBullhornOutline, [
    engagement('Occasions', mdiPartyPopper, '/occasion/landing', 'SCN_WALKIN_OCCASION'),
    engagement('Campaigns', mdiBullhornOutline, '/campaign/landing', 'SCN_WALKIN_CAMPAIGN'),
  ]),
])
