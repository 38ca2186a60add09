/** What all lists of lifts know of one. */
export interface LiftRow {
  id: number
  lift_code: string
  status?: string | null
  reference_type: string | null
  reference_type_value: string | null
  /** The users who may decide on it now. */
  open_approved_users?: number[]
}
