export type Company = 'Morvet' | 'Dunvale'

/** What differs between the dashboards of the two brands. */
interface Brand {
  /** How the user returns to an upper level in the tree of gold sales. */
  back: 'path' | 'button'
  /** The text before the weight in the names of gold categories. */
  gramsInGold: string
}

export const GRAMS = 'Sales in gm: '

export const brands: Record<Company, Brand> = {
  Morvet: { back: 'path', gramsInGold: 'Sales in gm :' },
  Dunvale: { back: 'button', gramsInGold: GRAMS },
}
