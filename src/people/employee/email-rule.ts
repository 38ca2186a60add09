/** Some text, an at sign and some text. */
export const isEmail = (text: unknown) => /.@./.test(String(text ?? ''))

export const emailRule = (text: unknown) => isEmail(text) || 'E-mail must be valid'
