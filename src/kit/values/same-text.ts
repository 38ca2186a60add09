/**
 * Returns a string for comparisons that ignore case and surrounding spaces: " East" and "east" are the same.
 */
export const comparable = (text: unknown): string =>
  String(text ?? '')
    .trim()
    .toLowerCase()

/** Whether two strings are equal, ignoring case and surrounding spaces. */
export const sameText = (one: unknown, other: unknown) => comparable(one) === comparable(other)
