/** The differences between the two screens for working on tickets. */
export interface TicketSkin {
  /** The message after a journey has begun. The ticket number is added to it. */
  travelStarted: string
  /** Where a ticket can be assigned again after it was taken back from its technicians. */
  assignsAgain: string
  /** The heading for subtasks in a checklist. */
  pointsHeading: string
  /** Whether the proposed times can be changed. */
  changesTimes?: boolean
  /** Whether technicians are notified on their devices. */
  notifiesTechnicians?: boolean
  /** Whether an assignment has an expected closure date and a description. */
  describesAssignment?: boolean
  /** Whether a wrong location can be reported, and work can start even if the location is unknown. */
  reportsMismatch?: boolean
  /** Whether the user can request material before a pause. */
  offersMaterial?: boolean
  /** Whether there is a remark as well as a comment at the end of work. */
  takesRemark?: boolean
}

/** The dialog that opens from lists of tickets. */
export const pane: TicketSkin = {
  travelStarted: 'Travel Started - ',
  assignsAgain: 'now or later under "Other Tickets"',
  pointsHeading: 'Sub Tasks',
  notifiesTechnicians: true,
  reportsMismatch: true,
  offersMaterial: true,
}

/** The "Ticket work" page, for people who work on tickets all day. */
export const workPage: TicketSkin = {
  travelStarted: 'Travel Started  ',
  assignsAgain: 'under "Pending" or in "Tickets"',
  pointsHeading: 'Checkpoints',
  changesTimes: true,
  describesAssignment: true,
  takesRemark: true,
}
