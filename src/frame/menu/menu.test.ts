import { expect, test } from 'vitest'
import { createClient } from '@/client'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { redirectFor } from '../routing/guard'
import { session } from '../session/session'
import type { MenuItem } from './menu-filter'
import { useMenu } from './use-menu'

const people = ['admin', 'manager', 'user', 'technician', 'hotelier', 'jeweller', 'owner', 'author'] as const

/** The dashboard of a single firm. Rights for other screens do not open it. */
const OF_ONE_FIRM = '/sales_stock_hestrel'

const linksIn = (items: MenuItem[], trail = ''): { name: string; to: string }[] =>
  items.flatMap(({ name, to, children = [] }) => [
    ...(to && to !== OF_ONE_FIRM ? [{ name: trail + name, to }] : []),
    ...linksIn(children, `${trail}${name}/`),
  ])

/** Returns the links in a user's menu, and those among them that the user cannot open. */
async function openMenu(as: (typeof people)[number], withProposals: boolean) {
  await openClient('/welcome', { as, backend: createBackend({ withProposals }) })
  const { app, router } = createClient()
  await router.push('/welcome')
  const links = linksIn(app.runWithContext(useMenu))
  const closed = links.filter(({ to }) => {
    const { name, meta } = router.resolve(to)
    return redirectFor(String(name), meta, {
      token: session.text('TOKEN'),
      domain: session.text('domain'),
      screenRights: session.list('SCREEN_RIGHT_DATASET'),
    })
  })
  // Otherwise, this router would still respond to the back button in later tests.
  router.options.history.destroy()
  return { links, closed }
}

test.each(people)(
  'the menu of the %s stays the same if the server does not know all screen codes',
  async (as) => {
    const { links } = await openMenu(as, true)
    expect(links).not.toHaveLength(0)
    expect(await openMenu(as, false)).toEqual({ links, closed: [] })
  },
)
