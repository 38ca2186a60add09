/*
 * Splits text by script, so that each part can be printed with a font that has its letters, and
 * gives the addresses of the font files. `stretches` first replaces or removes signs that cannot
 * be printed, then picks a font letter by letter. `makePdf` collects the names of the fonts from
 * these parts and passes them to `fontFiles` once all text is split. The `?url` imports give only
 * addresses, so a font that is listed here but not used is never loaded.
 */
import latin from '@fontsource/noto-sans/files/noto-sans-latin-400-normal.woff?url'
import latinBold from '@fontsource/noto-sans/files/noto-sans-latin-700-normal.woff?url'
import latinMore from '@fontsource/noto-sans/files/noto-sans-latin-ext-400-normal.woff?url'
import latinMoreBold from '@fontsource/noto-sans/files/noto-sans-latin-ext-700-normal.woff?url'
import greek from '@fontsource/noto-sans/files/noto-sans-greek-400-normal.woff?url'
import greekBold from '@fontsource/noto-sans/files/noto-sans-greek-700-normal.woff?url'
import cyrillic from '@fontsource/noto-sans/files/noto-sans-cyrillic-400-normal.woff?url'
import cyrillicBold from '@fontsource/noto-sans/files/noto-sans-cyrillic-700-normal.woff?url'
import devanagari from '@fontsource/noto-sans-devanagari/files/noto-sans-devanagari-devanagari-400-normal.woff?url'
import devanagariBold from '@fontsource/noto-sans-devanagari/files/noto-sans-devanagari-devanagari-700-normal.woff?url'
import bengali from '@fontsource/noto-sans-bengali/files/noto-sans-bengali-bengali-400-normal.woff?url'
import bengaliBold from '@fontsource/noto-sans-bengali/files/noto-sans-bengali-bengali-700-normal.woff?url'
import gurmukhi from '@fontsource/noto-sans-gurmukhi/files/noto-sans-gurmukhi-gurmukhi-400-normal.woff?url'
import gurmukhiBold from '@fontsource/noto-sans-gurmukhi/files/noto-sans-gurmukhi-gurmukhi-700-normal.woff?url'
import gujarati from '@fontsource/noto-sans-gujarati/files/noto-sans-gujarati-gujarati-400-normal.woff?url'
import gujaratiBold from '@fontsource/noto-sans-gujarati/files/noto-sans-gujarati-gujarati-700-normal.woff?url'
import oriya from '@fontsource/noto-sans-oriya/files/noto-sans-oriya-oriya-400-normal.woff?url'
import oriyaBold from '@fontsource/noto-sans-oriya/files/noto-sans-oriya-oriya-700-normal.woff?url'
import tamil from '@fontsource/noto-sans-tamil/files/noto-sans-tamil-tamil-400-normal.woff?url'
import tamilBold from '@fontsource/noto-sans-tamil/files/noto-sans-tamil-tamil-700-normal.woff?url'
import telugu from '@fontsource/noto-sans-telugu/files/noto-sans-telugu-telugu-400-normal.woff?url'
import teluguBold from '@fontsource/noto-sans-telugu/files/noto-sans-telugu-telugu-700-normal.woff?url'
import kannada from '@fontsource/noto-sans-kannada/files/noto-sans-kannada-kannada-400-normal.woff?url'
import kannadaBold from '@fontsource/noto-sans-kannada/files/noto-sans-kannada-kannada-700-normal.woff?url'
import malayalam from '@fontsource/noto-sans-malayalam/files/noto-sans-malayalam-malayalam-400-normal.woff?url'
import malayalamBold from '@fontsource/noto-sans-malayalam/files/noto-sans-malayalam-malayalam-700-normal.woff?url'

/** The font files for one kind of letter, and the letters for which they are used. */
interface Font {
  /**
   * Tested against one letter at a time. It must not have the `g` flag: `test` would then go on
   * from the end of the last match and miss letters.
   */
  letters: RegExp
  normal: string
  bold: string
}

/** No file contains all letters. `latin` is used for those that belong to no other font. */
const fonts = {
  latin: { letters: /[\0-\u00ff]/, normal: latin, bold: latinBold },
  latinMore: {
    letters: /[\u0100-\u02ba\u1e00-\u1eff\u20a0-\u20ab\u20ad-\u20c0]/,
    normal: latinMore,
    bold: latinMoreBold,
  },
  greek: { letters: /[\u0370-\u03ff]/, normal: greek, bold: greekBold },
  cyrillic: {
    letters: /[\u0400-\u045f\u0490-\u0491\u04b0-\u04b1\u2116]/,
    normal: cyrillic,
    bold: cyrillicBold,
  },
  devanagari: {
    letters: /[\u0900-\u097f\u1cd0-\u1cff\ua8e0-\ua8ff]/,
    normal: devanagari,
    bold: devanagariBold,
  },
  bengali: { letters: /[\u0980-\u09ff]/, normal: bengali, bold: bengaliBold },
  gurmukhi: { letters: /[\u0a00-\u0a7f]/, normal: gurmukhi, bold: gurmukhiBold },
  gujarati: { letters: /[\u0a80-\u0aff]/, normal: gujarati, bold: gujaratiBold },
  oriya: { letters: /[\u0b00-\u0b7f]/, normal: oriya, bold: oriyaBold },
  tamil: { letters: /[\u0b80-\u0bff]/, normal: tamil, bold: tamilBold },
  telugu: { letters: /[\u0c00-\u0c7f]/, normal: telugu, bold: teluguBold },
  kannada: { letters: /[\u0c80-\u0cff]/, normal: kannada, bold: kannadaBold },
  malayalam: { letters: /[\u0d00-\u0d7f]/, normal: malayalam, bold: malayalamBold },
} satisfies Record<string, Font>

/**
 * `satisfies` checks the entries but keeps their keys, so this is a union of the names. With a
 * type annotation on `fonts` it would be just `string`.
 */
export type FontName = keyof typeof fonts

/** Spaces and signs that join or end Indian words. Every font has them, so they keep the font of the word. */
const SHARED = /[ \u200c\u200d\u0964\u0965]/

/** Signs that no font contains, with their replacements. */
const WRITTEN: Record<string, string> = {
  '≤': '<=',
  '≥': '>=',
  '≠': '<>',
  '≈': '~',
  '→': '->',
  '←': '<-',
  '✓': 'ok',
  '✔': 'ok',
  '\u202f': '\u00a0',
}
/** Emoji, which would be printed as empty boxes. */
const PICTURES = /[\u2600-\u27bf\ufe0f\u{1f000}-\u{1faff}]/gu
/**
 * The order matters: "✓" and "✔" also lie within the range of `PICTURES`, so they would vanish
 * instead of becoming "ok" if that came first. Each sign in the first pattern needs an entry in
 * `WRITTEN`, or the word "undefined" would be printed in its place.
 */
const printable = (text: string) =>
  text.replace(/[≤≥≠≈→←✓✔\u202f]/g, (sign) => WRITTEN[sign]!).replace(PICTURES, '')

/**
 * Returns the font for a letter that follows a part in the font `before`, which is undefined at
 * the start of a text.
 */
function fontOf(letter: string, before: FontName | undefined): FontName {
  // Without this, the space between two Hindi words would match `latin` and cut the text into
  // three parts, and a joiner would be torn from the letters that it joins. At the start of a text
  // there is no font to keep, so a space there is `latin`.
  if (before && SHARED.test(letter)) return before
  // The ranges do not overlap, so the order of the fonts does not matter. A new range has to keep
  // it that way, or come before the one it overlaps.
  const found = Object.entries(fonts).find(([, { letters }]) => letters.test(letter))
  // For example, the euro sign (U+20AC) is left out of the ranges of `latinMore` and ends up here.
  return (found?.[0] as FontName | undefined) ?? 'latin'
}

/** Splits text into parts with one font each. */
export function stretches(text: string): { text: string; font: FontName }[] {
  const parts: { text: string; font: FontName }[] = []
  // Goes by code points, so a letter outside the basic plane is not cut into two halves. If
  // nothing printable is left, as with a single emoji, the result is an empty list, and the caller
  // has to cope with that.
  for (const letter of printable(text)) {
    const last = parts.at(-1)
    const font = fontOf(letter, last?.font)
    // Only the last part can grow, so neighbouring parts differ in their font, and all parts
    // joined give the printable text in its order. "₹ 12" becomes "₹ " in `latinMore`, which keeps
    // the space, and "12" in `latin`.
    if (last?.font === font) last.text += letter
    else parts.push({ text: letter, font })
  }
  return parts
}

/** Returns where the PDF library finds the files of the fonts in use. */
export const fontFiles = (names: Iterable<FontName>) =>
  Object.fromEntries(
    Array.from(names, (name) => {
      const { normal, bold } = fonts[name]
      // The key is the same name that the parts carry as `font`, which is how the library finds
      // the files for a part. The names are read at once: one that is added to a set after this
      // call is not included.
      return [name, { normal: fullAddress(normal), bold: fullAddress(bold) }]
    }),
  )

/**
 * The imported address may be a bare path such as "/assets/x.woff", which is completed with the
 * address of the page; a full address stays as it is. This needs a `document`, so it works only
 * where there is a page.
 */
const fullAddress = (address: string) => new URL(address, document.baseURI).href
