import axe from 'axe-core'
import type { Page } from 'playwright-core'

/** What keeps people with a keyboard or a screen reader from using a page. */
export async function accessFaults(page: Page): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source)
  const { violations } = await page.evaluate(() => {
    // Labels on their way are paler than they will be; waiting signs turn without end.
    for (const animation of document.getAnimations())
      if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish()
    return (window as unknown as { axe: typeof axe }).axe.run({
      resultTypes: ['violations'],
      // The client runs as a phone app, in which nothing is zoomed.
      rules: { 'meta-viewport': { enabled: false } },
    })
  })
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 200)}`))
}
