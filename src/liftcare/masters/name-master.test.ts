import { expect, it } from 'vitest'
import type { MasterDefinition } from '@/masters/engine/definition'
import { openClient } from '../../../test/client'
import { contractTypeMasters } from './contract-types'
import { customerMasters } from './customers'
import { liftClassMasters } from './lift-classes'
import { partMasters } from './parts'
import { paymentMasters } from './payments'

type Client = Awaited<ReturnType<typeof openClient>>

/** Tables whose new records keep the blanks that were typed around their name. */
const KEEPS_BLANKS = new Set([
  'doordrive_make_mstr',
  'machgear_make_mstr',
  'caroprtr_make_mstr',
  'payment_type_mstr',
  'call_function_type',
])

it.each([
  ['parts', partMasters],
  ['lift classes', liftClassMasters],
  ['customer classes', customerMasters],
  ['contract types', contractTypeMasters],
  ['payment words', paymentMasters],
])(
  '%s are added, listed and changed',
  async (_, masters) => {
    const client = await openClient('/show_list')
    for (const master of masters) {
      await addAndChange(client, master).catch((error: Error) => {
        throw new Error(`${master.title}: ${error.message}`, { cause: error })
      })
    }
  },
  20_000,
)

async function addAndChange(client: Client, { title, table, places, add, edit }: MasterDefinition) {
  const [{ key, label }] = add!.fields as [{ key: string; label: string }]
  const stored = () => client.backend.rows(table).at(-1)!
  const blank = KEEPS_BLANKS.has(table) ? ' ' : ''

  await client.goTo(places.add!.path)
  await client.fill(label, ` New ${title} `)
  await client.click(add!.buttons![0])
  await client.at(places.landing.path)
  expect(stored()).toMatchObject({ [key]: `${blank}New ${title}${blank}`, active: true, entity_id: 1 })

  await (await client.beside(`New ${title}`)).click('Edit')
  await client.see(edit!.heading)
  await client.fill(edit!.fields[0]!.label, `Other ${title}`)
  await client.click(edit!.buttons![0])
  await client.at(places.landing.path)
  await client.see(`Other ${title}`)
  expect(stored()).toMatchObject({ [key]: `Other ${title}`, active: true, entity_id: 1 })
}
