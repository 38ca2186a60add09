import { execFileSync } from 'node:child_process'
import { chromium, type Browser } from 'playwright-core'

/** Starts the Chromium named by the environment variable CHROMIUM, or else the installed one. */
export const launchBrowser = (): Promise<Browser> =>
  chromium.launch({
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

function find(command: string): string | undefined {
  try {
    return execFileSync('which', [command], { encoding: 'utf8' }).trim()
  } catch {
    return undefined
  }
}
