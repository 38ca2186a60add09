import { organisationPlaces } from '@/frame/masters/groups/places'

/** The pages of the lists for visits, walk-ins and leads, with the screen codes for their rights. */
export const engagementScreens = {
  visitType: { code: 'SCN_VISIT_TYPE', places: organisationPlaces('visittype') },
  occasion: {
    code: 'SCN_WALKIN_OCCASION',
    places: {
      landing: { path: '/occasion/landing', name: 'occasion_landing' },
      add: { path: '/occasion/add', name: 'occasion_add' },
      edit: { path: '/occasion/edit/:id', name: 'occasion_edit' },
    },
  },
  leadSource: {
    code: 'SCN_LEADS',
    places: {
      landing: { path: '/lead_source/landing', name: 'leadsource_landing' },
      add: { path: '/lead_source/add', name: 'leadsource_add' },
      edit: { path: '/lead_source/edit/:id', name: 'leadsource_edit' },
    },
  },
  campaign: {
    code: 'SCN_WALKIN_CAMPAIGN',
    places: {
      landing: { path: '/campaign/landing', name: 'walkin_campaign_landing' },
      add: { path: '/campaign/add', name: 'walkin_campaign_add' },
      edit: { path: '/campaign/edit/:id', name: 'walkin_campaign_edit' },
    },
  },
  purposeOfMeeting: {
    code: 'SCN_VISIT_POM',
    places: {
      landing: { path: '/PurposeOfMeeting', name: 'purpose_of_meeting_landing' },
      add: { path: '/PurposeOfMeeting/add', name: 'purpose_of_meeting_add' },
    },
  },
}
