// Checks for the numbers and documents that identify a customer.

interface NumberRule {
  /** Whether spaces at both ends are ignored for the length. */
  trimmed?: true
  length: (length: number) => boolean
  wrongLength: string
  form: RegExp
  wrongForm: string
}

const faultOf =
  ({ trimmed, length, wrongLength, form, wrongForm }: NumberRule) =>
  (number: string) => {
    if (!length((trimmed ? number.trim() : number).length)) return wrongLength
    return form.test(number) ? '' : wrongForm
  }

/** Returns what is wrong with a GST number, or an empty string. */
export const gstNumberError = faultOf({
  length: (length) => length === 15,
  wrongLength: 'Length should be 15 digits',
  form: /^\d{2}[A-Z]{5}\d{4}[A-Z][A-Z\d]Z[A-Z\d]$/,
  wrongForm: 'Invalid gst Number',
})

export const panNumberError = faultOf({
  length: (length) => length >= 10,
  wrongLength: 'Length should be 10 inputs. Eg: ABCTY1234D',
  form: /^[a-z]{5}\d{4}[a-z]$/i,
  wrongForm: 'Invalid PAN Number eg: ABCTY1234D',
})

export const tanNumberError = faultOf({
  length: (length) => length === 10,
  wrongLength: 'Length should be 10 inputs. Eg: PDES12345F',
  form: /^[a-z]{4}\d{5}[a-z]$/i,
  wrongForm: 'Invalid TAN Number eg: PDES12345F',
})

export const aadhaarNumberError = faultOf({
  trimmed: true,
  length: (length) => length === 14,
  wrongLength: 'Length should be 12 digits',
  form: /^[2-9]\d{3}\s\d{4}\s\d{4}$/,
  wrongForm: 'Invalid Aadhar Number',
})

/**
 * Puts spaces between the groups of four digits in an Aadhaar number. While typing, the user can delete a
 * space again. A complete number always gets both spaces.
 */
export function spacedAadhaar(typed: string, before: string): string {
  const digits = typed.replace(/\D/g, '')
  if (digits.length === 12) return digits.replace(/\d{4}(?=\d)/g, '$& ')
  return typed.length > before.length && [4, 9].includes(typed.length) ? `${typed} ` : typed
}

interface Identity {
  gstno: string | null
  panno: string | null
  tanno: string | null
  aadhaarno: string | null
  urd_flag: boolean
}

/** Whether a customer is identified, by a number or by a document for customers without one. */
export const isIdentified = ({ gstno, panno, tanno, aadhaarno, urd_flag }: Identity) =>
  Boolean(gstno || panno || tanno || aadhaarno || urd_flag)

const MEGABYTE = 1_048_576
const MOST = 0.2
/**
 * The size to which photos of documents are scaled down, in bytes. Even an URD has to be smaller than the
 * limit.
 */
export const LARGEST_PHOTO = Math.floor((MOST - 0.0002) * MEGABYTE)
const sizeOf = ({ size }: { size: number }) => Math.round((size / MEGABYTE) * 10_000) / 10_000

/**
 * Returns what is wrong with the file for a document, or an empty string. The limit is slightly lower for
 * URD.
 */
export function fileError(file: { size: number } | null | undefined, isUrd = false): string {
  if (!file || sizeOf(file) < MOST || (!isUrd && sizeOf(file) === MOST)) return ''
  return 'File size should be lesser than 200KB'
}
