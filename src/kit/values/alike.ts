/** Replaces typographic dashes and apostrophes with plain ones. Office programs insert them while people type. */
export const plainMarks = (text: string) =>
  text.replace(/[\u2010-\u2015\u2212]/g, '-').replace(/[\u2018\u2019\u02BC]/g, "'")
