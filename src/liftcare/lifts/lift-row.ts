/** The fields of a lift that all lists of lifts contain. */
export interface LiftRow {
  id: number
  lift_code: string
  status?: string | null
  reference_type: string | null
  reference_type_value: string | null
  /** The users who can approve or reject the lift now. */
  open_approved_users?: number[]
}
