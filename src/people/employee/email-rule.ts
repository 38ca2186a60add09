/** Looser than the rule in `kit/fields/email`: only checks that there is something before and after the "@". */
export const isEmail = (text: unknown) => /.@./.test(String(text ?? ''))

export const emailRule = (text: unknown) => isEmail(text) || 'E-mail must be valid'
