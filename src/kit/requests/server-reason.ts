import { isRecord } from '../values/copy-of'

/**
 * Returns the server's reason for an error, or an empty string. Usually, this is the `message`. A rejection
 * may also contain `errors` (a list, or the faults of each field) or `error`, or be a list or a short text
 * itself.
 */
export function serverReason(response?: { status: number; data: unknown }): string {
  const data = response?.data
  const given = Reflect.get(Object(data), 'message')
  const message = typeof given === 'string' ? given.trim() : ''
  if (message && !isStatusText(message)) return message
  if (!response || response.status < 400 || response.status >= 500) return ''
  const places = isRecord(data) && !Array.isArray(data) ? ['message', 'errors', 'error'] : []
  const found = places.length
    ? places.map((place) => faultsIn(Reflect.get(data as object, place)))
    : [faultsIn(data)]
  return inSentences(found.find((faults) => faults.length) ?? [message])
}

/** Longer texts are pages or reports of a crash. */
const LONGEST_FAULT = 300

/** Keys that stand for the whole record, not for one of its fields. */
const GENERAL = /^(\d+|base|detail|details|message|messages|error|errors|non_field_errors|_?general)$/i

function faultsIn(value: unknown): string[] {
  if (Array.isArray(value)) return value.flatMap(faultsIn)
  if (isRecord(value)) {
    const { field, message } = value as { field?: unknown; message?: unknown }
    const entries =
      typeof message === 'string' ? [[String(field ?? 'message'), message]] : Object.entries(value)
    return entries.flatMap(([key, faults]) => faultsIn(faults).map((fault) => ofField(String(key), fault)))
  }
  const text = typeof value === 'string' ? value.trim() : ''
  return text && text.length <= LONGEST_FAULT && !text.startsWith('<') && !isStatusText(text) ? [text] : []
}

/** Names the field: "is reserved" becomes "Name is reserved", and "Too long" becomes "Name: Too long". */
function ofField(key: string, fault: string) {
  const name = key.replace(/_id$/, '').replaceAll('_', ' ')
  if (GENERAL.test(key) || fault.toLowerCase().includes(name.toLowerCase())) return fault
  return `${name.charAt(0).toUpperCase()}${name.slice(1)}${/^\p{Ll}/u.test(fault) ? '' : ':'} ${fault}`
}

/** Joins messages, some of which the server may have written without a full stop. */
export const inSentences = (faults: readonly string[]) =>
  faults.length < 2 ? (faults[0] ?? '') : faults.map((fault) => fault.replace(/\.?$/, '.')).join(' ')

const STATUS_TEXT =
  /^(\d{3} )?(bad request|unauthori[sz]ed|forbidden|not found|method not allowed|not acceptable|conflict|gone|unprocessable (entity|content)|too many requests|internal server error|bad gateway|service unavailable|gateway time-?out)\.?$/i

/** Whether a text only repeats the status of its response, such as "Not Found". */
export const isStatusText = (text: string) => STATUS_TEXT.test(text)
