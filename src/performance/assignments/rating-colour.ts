/** Returns the colour of a skill rating from 0 to 10: grey for 0, otherwise by thirds of the scale. */
export function ratingColour(rating: number): string {
  if (!(rating > 0)) return 'grey'
  if (rating <= 10 / 3) return 'error'
  return rating <= 20 / 3 ? 'warning' : 'success'
}
