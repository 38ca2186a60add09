/** In what the two screens on which tickets are worked differ. */
export interface TicketSkin {
  /** Said when a journey has begun. */
  travelStarted: string
  /** Heads the parts of tasks in a checklist. */
  pointsHeading: string
  /** The times offered can be changed. */
  changesTimes?: boolean
  /** Technicians are told on their devices, and the ticket keeps when they were chosen. */
  tellsTechnicians?: boolean
  /** An assignment has a date until which it should be done, and a description. */
  describesAssignment?: boolean
  /** The form of the start is open while the place is checked; a wrong place is reported. */
  reportsMismatch?: boolean
  /** Before a pause the user can ask for material. */
  offersMaterial?: boolean
  /** The end of work takes a remark besides the comment. */
  takesRemark?: boolean
}

/** The pane that opens from lists of tickets. */
export const pane: TicketSkin = {
  travelStarted: 'Travel Started - ',
  pointsHeading: 'Sub Tasks',
  tellsTechnicians: true,
  reportsMismatch: true,
  offersMaterial: true,
}

/** The page of those who work on tickets all day. */
export const workPage: TicketSkin = {
  travelStarted: 'Travel Started  ',
  pointsHeading: 'Checkpoints',
  changesTimes: true,
  describesAssignment: true,
  takesRemark: true,
}
