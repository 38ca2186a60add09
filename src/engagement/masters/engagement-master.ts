import { organisationMaster } from '@/frame/masters/groups/organisation-master'

/** The masters behind visits, walk-ins and leads: like those of the organisation, with words of their own. */
export const engagementMaster = (master: Parameters<typeof organisationMaster>[0]) =>
  organisationMaster({
    changed: { inactivate: 'Inactivated successfully', activate: 'Activated successfully', in: 'toast' },
    ...master,
  })
