import { organisationMaster } from '@/frame/masters/groups/organisation-master'

/**
 * Defines a list for visits, walk-ins or leads. Only its messages differ from those of organisation lists.
 */
export const engagementMaster = (master: Parameters<typeof organisationMaster>[0]) =>
  organisationMaster({
    changed: { inactivate: 'Inactivated successfully', activate: 'Activated successfully', in: 'toast' },
    ...master,
  })
