/*
 * Gives a ticket its background and text colour by looking up its status text, with one fallback
 * for statuses that the map lacks.
 */
import type { StatusColours } from '@/kit/lists/status-colours'

/**
 * Shared by the "Closed" entry and the fallback below, so a ticket with an unknown status looks
 * like a closed one.
 */
const CLOSED: StatusColours = { background: '#4CAF50', color: '#000' }

/** The colours of service tickets by their status. */
export const TICKET_COLOURS: ReadonlyMap<string, StatusColours> = new Map([
  ['Open', { background: '#F44336', color: '#000' }],
  ['Assigned', { background: '#2196F3', color: '#000' }],
  ['Travel Started', { background: '#004D40', color: '#fff' }],
  ['Site Mismatch', { background: '#1DE9B6', color: '#000' }],
  ['In progress', { background: '#FF9800', color: '#000' }],
  ['Pause', { background: '#734F01', color: '#fff' }],
  ['Awaiting response', { background: '#FFEB3B', color: '#000' }],
  ['Closed', CLOSED],
  ['Cancel', { background: '#3949AB', color: '#fff' }],
])

/**
 * The match is exact, even in case: "In Progress" misses "In progress" and gets the closed
 * colours.
 */
export const ticketColours = (status: string) => TICKET_COLOURS.get(status) ?? CLOSED
