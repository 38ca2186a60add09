/** Runs in the page: returns what it shows but should not. */
export function pageFaults(nothingRead: boolean): string[] {
  // A set, so that a fault found in several places with the same wording is reported once.
  const found = new Set<string>()
  const attributes = ['aria-label', 'title', 'placeholder']
  const texts = [
    document.title,
    ...document.body.innerText.split('\n'),
    ...[...document.querySelectorAll<HTMLInputElement>('input, textarea')].map(({ value }) => value),
    ...attributes.flatMap((name) =>
      [...document.querySelectorAll(`[${name}]`)].map((element) => element.getAttribute(name)!),
    ),
  ]
  // The word boundaries matter: "null" on its own is a fault, while "nullified" is not.
  for (const text of texts) {
    if (/\b(undefined|null|NaN|Invalid Date)\b|\[object /.test(text))
      found.add(`shows "${text.slice(0, 80)}"`)
  }

  // Set if a name is treated as HTML. Deleted for the next screen.
  if ('ranAsMarkup' in window && delete window.ranAsMarkup) found.add('takes a name for markup')
  if (document.documentElement.scrollWidth > window.innerWidth) found.add('is wider than its window')

  if (nothingRead) {
    for (const element of document.querySelectorAll<HTMLElement>('main :is([role=status], [role=tab])')) {
      // Line breaks become single spaces, so that a phrase split over two lines still matches
      // below.
      const text = element.innerText.replace(/\s+/g, ' ')
      // Without data, a tab may not end in a digit: "Open 0" claims a count, "Open" does not. A
      // status must say that loading failed, or start by asking for a choice or for filters.
      const claims =
        element.role === 'tab'
          ? /\d$/.test(text)
          : !/could not be loaded|^(Choose|Use the filters)/.test(text)
      // Empty and hidden elements claim nothing to the user, so they are skipped.
      if (text && claims && element.checkVisibility()) found.add(`was not read, but says "${text}"`)
    }
  }
  return [...found]
}
