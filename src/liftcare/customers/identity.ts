/** The numbers and documents that tell who a customer is, and what is wrong with them. */

interface NumberRule {
  /** Without the blanks at both ends. */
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

/** Each answers what is wrong with a number, or an empty text. */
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
 * The number in groups of four: a blank follows each of the first two as it is typed, and can be taken back. A whole
 * number, as it is pasted, gets both at once.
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

/** Whether something tells who the customer is: a number, or the document of one who has none. */
export const isIdentified = ({ gstno, panno, tanno, aadhaarno, urd_flag }: Identity) =>
  Boolean(gstno || panno || tanno || aadhaarno || urd_flag)

const MEGABYTE = 1_048_576
const MOST = 0.2
const sizeOf = ({ size }: { size: number }) => Math.round((size / MEGABYTE) * 10_000) / 10_000

/** What is wrong with the file chosen for a document; the URD document has to be a trace smaller. */
export function fileError(file: { size: number } | null | undefined, isUrd = false): string {
  if (!file || sizeOf(file) < MOST || (!isUrd && sizeOf(file) === MOST)) return ''
  return 'File size should be lesser than 200KB'
}
