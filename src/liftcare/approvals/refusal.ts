/** What approvers have rejected or sent back, as far as the answers tell of it. */
export interface Refusal {
  status: string
  reason?: string | null
  by?: string | null
  on?: string | null
}
