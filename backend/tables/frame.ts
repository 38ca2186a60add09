/*
 * Declares the tables for sign-in, uploads, outgoing messages and places. Sessions, codes, device
 * tokens and uploads are `closed`, while mails and pushes are `confidential`.
 */
import { table } from '../engine/schema'

/**
 * `sessions`, `one_time_codes` and `uploads` are `common`, so their own `tenant` field is what
 * ties a row to a tenant.
 */
export const frame = {
  sessions: table('token user_id tenant expires_at', { common: true, closed: true }),
  one_time_codes: table('user_id tenant code expires_at tries', { common: true, closed: true }),
  notification_token: table('user_id>users name email device_token device_flag entity_id', {
    title: 'device_token',
    closed: true,
  }),
  uploads: table('name media_type content tenant', { common: true, closed: true }),
  mails: table('kind to[] parameters record sent_at', { confidential: true }),
  pushes: table('device_token title body sent_at', { confidential: true }),
  countries: table('code name prefix', { title: 'name', common: true }),
  states: table('code name country_code>countries', { title: 'name', common: true }),
  cities: table('code name country_code>countries state_code>states', { title: 'name', common: true }),
}
