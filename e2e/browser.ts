import { execFileSync } from 'node:child_process'
import { chromium, type Browser } from 'playwright-core'

/** Starts the Chromium that is installed on the machine, or the one that the setting CHROMIUM names. */
export const launchBrowser = (): Promise<Browser> =>
  chromium.launch({
    executablePath: process.env.CHROMIUM ?? find('chromium') ?? find('google-chrome') ?? 'chromium',
    args: [
      // Nothing moves away between the press and the release of the mouse.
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
