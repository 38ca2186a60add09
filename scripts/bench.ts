import { installBrowser, launchBrowser } from '../e2e/browser'
import { serveBuiltClient } from '../e2e/built-client'
import { measure } from './bench/measure'
import { measurements } from './bench/measurements'
import { failure, report } from './bench/report'

/**
 * Measures what users wait for: everything, or what the arguments name. Only times of the same run can be
 * compared, because machines differ.
 */
const names = process.argv.slice(2)
const unknown = names.filter((name) => !Object.hasOwn(measurements, name))
if (unknown.length) {
  console.error(`There is no ${unknown.join(', no ')}. Choose from: ${Object.keys(measurements).join(', ')}`)
  process.exit(1)
}

installBrowser()
const client = await serveBuiltClient()
const ports = { pages: client.port, backend: client.backend.port }
// Each measurement starts its own back end on this port.
await client.backend.close()
const browser = await launchBrowser()
try {
  for (const name of names.length ? names : Object.keys(measurements)) {
    const measurement = measurements[name]!
    try {
      console.log(report(name, measurement, await measure(browser, ports, measurement)))
    } catch (error) {
      console.log(failure(name, measurement, error as Error))
      process.exitCode = 1
    }
  }
} finally {
  await browser.close()
  await client.close()
}
