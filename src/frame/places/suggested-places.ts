import { importLibrary, setOptions } from '@googlemaps/js-api-loader'
import { mapsKey } from '@/settings'
import type { Position } from './device-position'

// Import this file only when it is needed. The library of the maps service loads with the first search.
setOptions({ key: mapsKey })

export interface SuggestedPlace {
  title: string
  prediction: google.maps.places.PlacePrediction
}

/**
 * Joins the searches for an address and the position of the chosen place. The service then charges for them only once.
 */
let token: google.maps.places.AutocompleteSessionToken | undefined

/** Returns the places that fit a part of an address. */
export async function suggestPlaces(input: string): Promise<SuggestedPlace[]> {
  const { AutocompleteSessionToken, AutocompleteSuggestion } = await importLibrary('places')
  token ??= new AutocompleteSessionToken()
  const { suggestions } = await AutocompleteSuggestion.fetchAutocompleteSuggestions({
    input,
    sessionToken: token,
  })
  return suggestions.flatMap(({ placePrediction: prediction }) =>
    prediction ? [{ title: prediction.text.text, prediction }] : [],
  )
}

/** Returns the position of the place that the user has chosen, or undefined if it has none. */
export async function positionOf({ prediction }: SuggestedPlace): Promise<Position | undefined> {
  token = undefined
  const place = prediction.toPlace()
  await place.fetchFields({ fields: ['location'] })
  return place.location ? { latitude: place.location.lat(), longitude: place.location.lng() } : undefined
}
