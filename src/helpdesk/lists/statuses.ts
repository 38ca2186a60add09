/** A ticket without a status is open; a choice needs a value for it all the same. */
export const OPEN = ''

const status = (title: string, value = title) => ({ title, value })

/** What the list of tickets can be narrowed to: all that is still to be done. */
export const unfinishedStatuses = [
  status('Open', OPEN),
  status('In Progress', 'In progress'),
  status('Assigned'),
  status('Hold'),
  status('Reopened'),
  status('Awaiting Response', 'Awaiting response'),
]

export const reportedStatuses = [
  status('Open', OPEN),
  status('Closed'),
  ...unfinishedStatuses.filter(({ value }) => value !== OPEN),
]

/** What is asked for: the statuses by name, and whether open tickets come as well. */
export const statusQuestion = (chosen: readonly string[]) => ({
  status: chosen.length ? chosen : 'status',
  open: chosen.includes(OPEN) ? 'get_open' : 'dont_get_open',
})
