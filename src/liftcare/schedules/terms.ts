export interface Term {
  id: number
  term: string
}

/** Terms as the terms master groups them. */
export interface TermsGroup {
  name: string
  terms_and_conditions: Term[]
}
