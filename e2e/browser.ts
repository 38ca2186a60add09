import { execFileSync, execSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { chromium, type Browser } from 'playwright-core'

/** Long enough for a busy machine, so only something that is missing takes longer. */
const LONGEST_WAIT = 120_000

/** Tries apt-get first, because it also installs the libraries that Chromium needs. */
const INSTALL =
  'apt-get update -qq && apt-get install -y -qq --no-install-recommends chromium || npx playwright-core install chromium --no-shell'

/** Installs Chromium if no browser is found. If that fails, it does not throw, so the other tests still run. */
export function installBrowser() {
  try {
    if (findBrowser() || existsSync(chromium.executablePath())) return
    console.log('Installing Chromium, which takes about a minute')
    execSync(INSTALL, { stdio: 'pipe' })
  } catch (error) {
    console.error('Chromium could not be installed. Install it, or set CHROMIUM to the path of a browser.')
    console.error((error as Error).message)
  }
}

/** Starts the Chromium named by the environment variable CHROMIUM, or else the installed one. */
export async function launchBrowser(): Promise<Browser> {
  const browser = await chromium.launch({
    executablePath: findBrowser(),
    // Without a path, Playwright would look for its headless shell, which is not installed.
    channel: 'chromium',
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

const findBrowser = () => process.env.CHROMIUM ?? find('chromium') ?? find('google-chrome')

function find(command: string): string | undefined {
  try {
    return execFileSync('which', [command], { encoding: 'utf8' }).trim()
  } catch {
    return undefined
  }
}
