/** A text as it is compared where neither case nor blanks around it count: " East" and "east" are the same. */
export const comparable = (text: unknown): string =>
  String(text ?? '')
    .trim()
    .toLowerCase()

/** Whether two texts are equal but for case and blanks around them. */
export const sameText = (one: unknown, other: unknown) => comparable(one) === comparable(other)
