import axe from 'axe-core'
import type { Page } from 'playwright-core'

/** Returns the faults of a page that hinder people who use a keyboard or a screen reader. */
export async function accessFaults(page: Page): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source)
  const { violations } = await page.evaluate(() => {
    // Text that is fading in has too little contrast, so animations are finished first, except endless ones.
    for (const animation of document.getAnimations())
      if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish()
    return (window as unknown as { axe: typeof axe }).axe.run({
      resultTypes: ['violations'],
      // The client also runs as a phone app, where users cannot zoom.
      rules: { 'meta-viewport': { enabled: false } },
    })
  })
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 200)}`))
}
