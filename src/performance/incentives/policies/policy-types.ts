/** How a reached goal is paid. */
export type PolicyType = 'fixed_value' | 'fixed_percentage' | 'slabs_value' | 'slabs_percentage'

export const POLICY_TYPES: readonly { value: PolicyType; title: string }[] = [
  { value: 'fixed_value', title: 'Fixed Value' },
  { value: 'fixed_percentage', title: 'Fixed %' },
  { value: 'slabs_value', title: 'Slabs Value' },
  { value: 'slabs_percentage', title: 'Slabs %' },
]

/** Returns the title of a type, or an empty string if it is unknown. */
export const getTypeName = (type: unknown): string =>
  POLICY_TYPES.find(({ value }) => value === type)?.title ?? ''

export const hasSlabs = (type: unknown): boolean => String(type).startsWith('slabs_')
