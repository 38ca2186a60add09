/*
 * Loses the response to a save and checks that clicking the button again leaves exactly one new
 * record.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

test.each([
  ['segment', '/segment_mstr/add', 'Segment', 'name', 'Add'],
  ['pause_category', '/pause_category_add', 'Name', 'name', 'add'],
])(
  'saves a record of %s once after a lost response, even if its name exists already',
  async (table, page, label, key, button) => {
    const client = await openClient('/welcome')
    client.backend.insert(table, { [key]: 'Spare', entity_id: 1 })
    await client.goTo(page)
    await client.fill(label, 'Spare')
    client.cutOff('POST', `tapi/${table}`)
    await client.click(button)
    await client.see('Try again')
    client.reconnect()
    await client.click(button)
    await client.missAfterwards('Try again')
    // Counts the older row plus one from the form: three would mean a duplicate, one that the
    // older row passed for the new record.
    expect(client.backend.rows(table).filter((row) => row[key] === 'Spare')).toHaveLength(2)
  },
)
