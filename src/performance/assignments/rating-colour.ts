/** The colour of a skill's rating from 0 to 10: nothing yet, then by thirds of the scale. */
export function ratingColour(rating: number): string {
  if (!(rating > 0)) return 'grey'
  if (rating <= 10 / 3) return 'error'
  return rating <= 20 / 3 ? 'warning' : 'success'
}
