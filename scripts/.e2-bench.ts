/*
 * Serves the built client, prints the customer times for 100 and 10000 customers, and closes both
 * browser and client even when measuring fails.
 */
import { launchBrowser } from '../e2e/browser'
import { serveBuiltClient } from '../e2e/built-client'
import { measureCustomers } from './bench-customers'
const client = await serveBuiltClient()
const browser = await launchBrowser()
try { console.log(await measureCustomers(browser, { pages: client.port, backend: client.backend.port }, [100, 10000])) } finally { await browser.close(); await client.close() }
