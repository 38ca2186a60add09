/*
 * Opens three forms while a list request is answered with 404, and passes if the form still works.
 * Each row supplies the endpoint, the page and a step that needs the rendered form.
 */
import { test } from 'vitest'
import { openClient, type Client } from '../../test/client'

const forms: [record: string, list: string, page: string, fill: (client: Client) => Promise<void>][] = [
  [
    'quotation',
    'quotation_details',
    '/Quotation/Create?customer_Id=1&lift_id=3,5',
    (client) => client.see('Edit AMC Details'),
  ],
  [
    'building of a customer',
    'building_and_contacts_bycustomer',
    '/building/add',
    async (client) => {
      await client.choose('Customer', 'C-1001-Sunrise Towers')
      await client.fill('Building Name', 'Annex')
    },
  ],
  [
    'ticket definition',
    'get_ticket_definition',
    '/TicketDefinition/add',
    (client) => client.choose('Policy', 'Comprehensive'),
  ],
]

test.each(forms)(
  'offers the form for the first %s if the server answers 404',
  async (_, list, page, fill) => {
    // Starts on another page, so that the 404 is in place before the form requests its data.
    const client = await openClient('/welcome')
    client.fail('GET', `tapi/${list}`, 404)
    await client.goTo(page)
    await fill(client)
  },
)
