/** Returns the name of a KPI with its unit, if it is known: "Sales (Lakhs)". */
export const withUnit = (name: string, unit?: string | null) => (unit ? `${name} (${unit})` : name)
