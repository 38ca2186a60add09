/*
 * Pairs each planning master with its screen code and the places from `organisationPlaces`.
 */
import { organisationPlaces } from '@/frame/masters/groups/places'

export const planningScreens = {
  objective: { code: 'SCN_OBJECTIVE', places: organisationPlaces('objective') },
  strategyGroup: {
    code: 'SCN_STRATEGY_GROUP',
    places: organisationPlaces('strategy', { names: 'strategy_group' }),
  },
}
