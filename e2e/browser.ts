import { execFileSync } from 'node:child_process'
import { chromium, type Browser } from 'playwright-core'

/** Long enough for a busy machine, so only something that is missing takes longer. */
const LONGEST_WAIT = 120_000

/** Starts the Chromium named by the environment variable CHROMIUM, or else the installed one. */
export async function launchBrowser(): Promise<Browser> {
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? find('chromium') ?? find('google-chrome') ?? 'chromium',
    args: [
      // Animations could move a button between the press and the release of the mouse.
      '--force-prefers-reduced-motion',
      '--disable-quic',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
    ],
  })
  browser.on('context', (context) => context.setDefaultTimeout(LONGEST_WAIT))
  return browser
}

function find(command: string): string | undefined {
  try {
    return execFileSync('which', [command], { encoding: 'utf8' }).trim()
  } catch {
    return undefined
  }
}
