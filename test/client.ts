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
import { goTo, happyWindow } from './happy-window'
import { multipart } from './multipart'
import { Person, until } from './person'

/** Sample users by role. */
const PEOPLE = {
  admin: { tenant: 'acme', role: 'Administrator' },
  manager: { tenant: 'acme', role: 'Manager' },
  user: { tenant: 'acme', role: 'User' },
  technician: { tenant: 'acme', role: 'Technician' },
  hotelier: { tenant: 'orchid', role: 'Administrator' },
  jeweller: { tenant: 'pellix', role: 'Administrator' },
  owner: { tenant: 'admin', role: 'Platform owner' },
  author: { tenant: 'admin', role: 'Author of templates' },
}

export interface SentRequest {
  method: string
  /** The path without the query: "tapi/branch". */
  address: string
  query: URLSearchParams
  body: unknown
}

interface Failure {
  method: string
  address: string
  status: number
}

/** Replaces the status if the response is lost. `CUT_OFF` also breaks the connection. */
const LOST = 0
const CUT_OFF = -1

/** The connection to the back end. */
interface Line {
  isDown: boolean
}

interface Options {
  /** The signed-in user, or null for none. */
  as?: keyof typeof PEOPLE | null
  /** The tenant whose address is opened if no one is signed in. */
  tenant?: string
  /** A back end that the test has prepared. Default: a new one. */
  backend?: Backend
  /** The width of the window in pixels. */
  width?: number
}

/**
 * What a router's history does once its test has ended. A page may still navigate then, and must not change the
 * address of the next test.
 */
const ENDED = { push() {}, replace() {} }

/** Opens the real client at a path, with a signed-in user and a local back end in the same process. */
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
    sessionStorage.clear()
    router.options.history.destroy()
    Object.assign(router.options.history, ENDED)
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

  /** The path of the open page, with its query. */
  get path(): string {
    return location.pathname + location.search
  }

  /** Goes to another page of the open client. */
  async goTo(path: string): Promise<void> {
    await this.router.push(path)
  }

  /** Keeps the next page from opening until the returned function is called. */
  holdNextPage(): () => void {
    let open = () => {}
    const held = new Promise<void>((resolve) => (open = resolve))
    this.router.beforeEach(() => held)
    return open
  }

  /** Opens a page that shows only this component, for components that no screen uses yet. */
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

  /** Returns the requests sent to an address, oldest first. */
  sent(method: string, address: string): SentRequest[] {
    return this.requests.filter((request) => request.method === method && request.address === address)
  }

  /** Returns all requests except GET, oldest first. */
  get writes(): SentRequest[] {
    return this.requests.filter(({ method }) => method !== 'GET')
  }

  /** Makes the next request to this address fail. */
  fail(method: string, address: string, status = 500): void {
    this.failures.push({ method, address, status })
  }

  /** Loses the response to the next request to this address, which the back end still handles. */
  loseResponse(method: string, address: string): void {
    this.failures.push({ method, address, status: LOST })
  }

  /** Loses the response to the next request to this address, and the connection with it. */
  cutOff(method: string, address: string): void {
    this.failures.push({ method, address, status: CUT_OFF })
  }

  /** Changes the width of the window, for example because a phone is turned. */
  resize(width: number): void {
    happyWindow().setViewport({ width })
  }

  /** Restores the connection after `cutOff`. */
  reconnect(): void {
    this.line.isDown = false
  }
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

/** Answers all requests with this function until the test ends, for tests without a page. */
export function answerRequests(answer: AxiosAdapter): void {
  const before = reach
  reach = answer
  afterThisTest(() => (reach = before))
}

/**
 * Sends a request to the back end of the current test. Some screens keep their HTTP client between tests, so
 * it cannot be bound to one back end.
 */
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
