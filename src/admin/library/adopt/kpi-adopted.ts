/** Adopted KPIs have no formula of their own. The usual one counts less as better. */
export const KPI_ADOPTED =
  'KPI added to your library! If more is better, click its code under "KPI library", and choose "(Actual / Target) * 100".'
