import type { Handler } from '../engine/call'
import { findTable, schema } from '../tables'
import { storeAll } from './write'

const ENDINGS = /(_upload|_+multiple_insert|_bulkrecord_insert|_bulkrecord|_bulk|_multiple)$/

/** Returns the table that an address like "region_upload" fills. */
export const bulkTable = (address: string) =>
  ENDINGS.test(address) ? schema.at(address.replace(ENDINGS, '')) : undefined

/** Saves the records of a list in the order sent. Those with an id change an existing row. */
export const bulk =
  (name: string): Handler =>
  (call) =>
    storeAll(call, findTable(name))
