const DAY_WITH_TIME = /^\d{4}-\d\d-\d\dT00:00:00$/

/** Fields that keep their time. */
const AS_SENT = new Set([
  // Points in time, whose midnight is not just a day.
  'excepted_close_date',
  'excepted_response_date',
  'ticket_expected_close_date',
  // The time of the server, from "get_current_date_time".
  'data',
  // A day that is sent back to the server, which may compare it as text.
  'schedule_bill_date',
])

/**
 * Shortens days such as "2026-12-25T00:00:00" to "2026-12-25", because the server may send either. Changes the
 * response in place: copying takes too long with thousands of records.
 */
export function withPlainDays<Response extends object>(response: Response): Response {
  const fields = response as Record<string, unknown>
  for (const name in fields) {
    const value = fields[name]
    if (typeof value === 'object' && value) withPlainDays(value)
    else if (typeof value === 'string' && DAY_WITH_TIME.test(value) && !AS_SENT.has(name))
      fields[name] = value.slice(0, 10)
  }
  return response
}
