import type { LocationQuery } from 'vue-router'
import type { ServiceForm, Span } from './service'

const word = (value: LocationQuery[string] | undefined) => (Array.isArray(value) ? value[0] : value) || null

const spanOf = (value: LocationQuery[string] | undefined) => {
  const span = word(value)
  return span === 'mins' || span === 'hrs' || span === 'days' ? (span as Span) : null
}

/** Returns the service that the template library passes in the address, or null if there is none. */
export function adoptedTemplate(query: LocationQuery) {
  if (word(query.flag) !== 'Adoption') return null
  const category = word(query.category_name)
  const filled: Partial<ServiceForm> = {
    name: word(query.name) ?? '',
    // The library's category ids are different, so a category with a name is found by that name.
    service_category_id: category ? null : Number(word(query.service_category)) || null,
    sl_response: word(query.sl_response),
    sl_response_timespan: spanOf(query.sl_response_timespan),
    sl_resolution: word(query.sl_resolution),
    sl_resolution_timespan: spanOf(query.sl_resolution_timespan),
    assign_type: word(query.assign_type) === 'true',
  }
  return { id: word(query.masterId), category, filled }
}
