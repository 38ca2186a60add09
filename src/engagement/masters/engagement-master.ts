import { organisationMaster } from '@/frame/masters/groups/organisation-master'

/** Defines a list for visits, walk-ins or leads, like those of the organisation but with its own messages. */
export const engagementMaster = (master: Parameters<typeof organisationMaster>[0]) =>
  organisationMaster({
    changed: { inactivate: 'Inactivated successfully', activate: 'Activated successfully', in: 'toast' },
    ...master,
  })
