/** Converts "-", which stands for 0 in statements. Keeps any other text. */
export const bookedAmount = (text: string) => (/^\s*\p{Sc}?\s*-\s*$/u.test(text) ? '0' : text)
