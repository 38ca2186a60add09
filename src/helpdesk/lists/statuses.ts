/** Open tickets have no status, but the option "Open" needs a value. */
export const OPEN = ''

const status = (title: string, value = title) => ({ title, value })

/** The statuses of unfinished tickets, by which the list can be filtered. */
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

/** Returns the parameters for the chosen statuses. There is a separate parameter for open tickets. */
export const statusQuestion = (chosen: readonly string[]) => ({
  status: chosen.length ? chosen : 'status',
  open: chosen.includes(OPEN) ? 'get_open' : 'dont_get_open',
})
