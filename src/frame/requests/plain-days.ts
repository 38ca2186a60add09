const DAY_WITH_TIME = /^\d{4}-\d\d-\d\dT00:00:00$/

/** Fields that contain a point in time: their midnight is not just a day. */
const MOMENTS = new Set([
  'excepted_close_date',
  'excepted_response_date',
  'ticket_expected_close_date',
  // The time of the server, from "get_current_date_time".
  'data',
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
    else if (typeof value === 'string' && DAY_WITH_TIME.test(value) && !MOMENTS.has(name))
      fields[name] = value.slice(0, 10)
  }
  return response
}
