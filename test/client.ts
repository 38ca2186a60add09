import axios, { AxiosError, type AxiosAdapter, type InternalAxiosRequestConfig } from 'axios'
import { h, type Component } from 'vue'
import type { Router } from 'vue-router'
import { createClient } from '@/client'
import { $api, $http, $papi, $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { signIn } from '@/frame/sign-in/sign-in'
import { mountToasts } from '@/kit/messages/mount-toasts'
import { createBackend, type Backend } from '../backend/backend'
import { sampleUsers } from '../backend/seed'
import { afterThisTest, clearAway } from './cleanup'
import { multipart } from './multipart'
import { Person, until } from './person'

/** Sample users by what they may do. */
const PEOPLE = {
  admin: { tenant: 'acme', role: 'Administrator' },
  manager: { tenant: 'acme', role: 'Manager' },
  user: { tenant: 'acme', role: 'User' },
  technician: { tenant: 'acme', role: 'Technician' },
  owner: { tenant: 'admin', role: 'Platform owner' },
  author: { tenant: 'admin', role: 'Author of templates' },
}

export interface SentRequest {
  method: string
  /** Path behind the origin, without the query: "tapi/branch". */
  address: string
  query: URLSearchParams
  body: unknown
}

interface Failure {
  method: string
  address: string
  status: number
}

/** In place of a status: the answer does not arrive, alone or with everything after it. */
const LOST = 0
const CUT_OFF = -1

/** The way to the back end. */
interface Line {
  isDown: boolean
}

interface Options {
  /** Who is signed in; nobody when null. */
  as?: keyof typeof PEOPLE | null
  /** The tenant whose address is opened while nobody is signed in. */
  tenant?: string
  /** An own back end, when the test prepares data in it. */
  backend?: Backend
  /** Of the window, in pixels. */
  width?: number
}

/** The real client at a path, for a signed-in person, with the local back end in the same process. */
export async function openClient(
  path: string,
  { as = 'admin', tenant = 'acme', backend = createBackend(), width = 1024 }: Options = {},
) {
  clearAway()
  happyWindow().setViewport({ width })
  const person = as && PEOPLE[as]
  goTo(`http://${person?.tenant ?? tenant}.localhost/login`)

  const sent: SentRequest[] = []
  const failures: Failure[] = []
  const line = { isDown: false }
  connect(backend, sent, failures, line)

  if (person) {
    const user = sampleUsers.find(({ tenant, role }) => tenant === person.tenant && role === person.role)
    if (!user) throw new Error(`There is no sample user with the role ${person.role}`)
    await signIn(user.email, user.password, user.tenant)
    const [entity] = session.list<{ id: number; name: string }>('entitydata')
    if (entity) session.store({ ENTITY_ID: String(entity.id), entity_name: entity.name })
    sent.length = 0
  }

  goTo(new URL(path, location.href).href)
  const root = document.createElement('div')
  document.body.append(root)
  const { app, router } = createClient()
  afterThisTest(() => {
    app.unmount()
    document.body.replaceChildren()
    localStorage.clear()
  })
  afterThisTest(mountToasts())
  app.mount(root)
  await router.isReady()

  return new Client(backend, router, sent, failures, line)
}

export class Client extends Person {
  constructor(
    readonly backend: Backend,
    private readonly router: Router,
    private readonly requests: SentRequest[],
    private readonly failures: Failure[],
    private readonly line: Line,
  ) {
    super(document.body)
  }

  /** The page that is open, with its query. */
  get path(): string {
    return location.pathname + location.search
  }

  /** Goes to another page of the open client. */
  async goTo(path: string): Promise<void> {
    await this.router.push(path)
  }

  /** Opens a page that shows nothing but this component, for one that no screen shows yet. */
  async show(path: string, component: object, properties: object): Promise<void> {
    const meta = { auth: true, isnoadmintoshow: true }
    this.router.addRoute({ path, meta, component: { render: () => h(component as Component, properties) } })
    await this.router.push(path)
  }

  /** Waits until the client has moved to a page. */
  at(path: string): Promise<void> {
    return until(
      () => this.path === path,
      `page ${path}`,
      () => `${this.path}: ${this.text()}`,
    )
  }

  /** What was sent to an address, oldest first. */
  sent(method: string, address: string): SentRequest[] {
    return this.requests.filter((request) => request.method === method && request.address === address)
  }

  /** The next request to this address fails. */
  fail(method: string, address: string, status = 500): void {
    this.failures.push({ method, address, status })
  }

  /** The next request to this address is carried out, but its answer never arrives. */
  loseAnswer(method: string, address: string): void {
    this.failures.push({ method, address, status: LOST })
  }

  /** The next request to this address is carried out, but neither its answer nor anything else gets through after it. */
  cutOff(method: string, address: string): void {
    this.failures.push({ method, address, status: CUT_OFF })
  }

  /** The back end can be reached again. */
  reconnect(): void {
    this.line.isDown = false
  }
}

interface HappyWindow {
  setURL(url: string): void
  setViewport(size: { width: number }): void
}
const happyWindow = () => (window as unknown as { happyDOM: HappyWindow }).happyDOM

function goTo(address: string) {
  happyWindow().setURL(address)
  // No way back into the pages of an earlier test.
  history.replaceState(null, '')
}

function connect(backend: Backend, sent: SentRequest[], failures: Failure[], line: Line) {
  const adapter: AxiosAdapter = async (config) => {
    const lost = new AxiosError('Network Error', AxiosError.ERR_NETWORK, config)
    if (line.isDown) throw lost
    const method = (config.method ?? 'get').toUpperCase()
    const url = new URL(axios.getUri(config), location.href)
    const address = url.pathname.replace(/\/{2,}/g, '/').replace(/^\//, '')
    const { body, headers } = await encoded(config)
    sent.push({ method, address, query: url.searchParams, body: readable(config.data) })

    const failure = failures.find((item) => item.method === method && item.address === address)
    if (failure) failures.splice(failures.indexOf(failure), 1)
    if (failure && failure.status > LOST) throw refused(config, failure.status, '{}')
    const answer = await backend.handle({ method, url: url.pathname + url.search, headers, body })
    if (failure?.status === CUT_OFF) line.isDown = true
    if (failure) throw lost
    const text = typeof answer.body === 'string' ? answer.body : new TextDecoder().decode(answer.body)
    if (answer.status >= 300) throw refused(config, answer.status, text)
    return { data: text, status: answer.status, statusText: '', headers: answer.headers, config }
  }
  reach = adapter
}

/** Has requests answered in a test's own way, until it ends: for functions that are tried without a page. */
export function answerRequests(answer: AxiosAdapter): void {
  const before = reach
  reach = answer
  afterThisTest(() => (reach = before))
}

/** Some screens keep a client of their own from one test to the next; it too reaches the back end of the test at work. */
let reach: AxiosAdapter = () => Promise.reject(new Error('No test has said who answers'))
for (const client of [axios, $api, $papi, $http, $tenant]) client.defaults.adapter = (config) => reach(config)

function refused(config: InternalAxiosRequestConfig, status: number, text: string) {
  const response = { data: JSON.parse(text || '{}'), status, statusText: '', headers: {}, config }
  return new AxiosError(`Request failed with status code ${status}`, undefined, config, undefined, response)
}

async function encoded(config: InternalAxiosRequestConfig) {
  const headers: Record<string, string> = {}
  for (const [name, value] of Object.entries(config.headers.toJSON())) {
    if (value) headers[name.toLowerCase()] = String(value)
  }
  if (!(config.data instanceof FormData)) return { headers, body: config.data as string | undefined }
  const { type, bytes } = await multipart(config.data)
  return { headers: { ...headers, 'content-type': type }, body: bytes }
}

function readable(data: unknown): unknown {
  if (typeof data !== 'string') return data
  try {
    return JSON.parse(data)
  } catch {
    return data
  }
}
