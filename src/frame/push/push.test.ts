import { AxiosError, type AxiosResponse } from 'axios'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pushSettings } from '@/settings'
import { $tenant } from '../requests/http'
import { session } from '../session/session'
import type { ShellPush, ShellPushEvents } from './phone-shell'
import { appRequestPermission, requestPermission } from './push'

vi.mock('./browser-token', () => ({ browserToken: async () => 'browser-token' }))

let devices: { id: number; device_token: string }[]
const calls: unknown[][] = []

beforeEach(() => {
  devices = []
  calls.length = 0
  session.store({ USER_ID: '7', USER_NAME: 'Asha Rao', USER_EMAIL: 'asha@acme.example', ENTITY_ID: '3' })
  vi.spyOn(console, 'info').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn($tenant, 'get').mockImplementation(async (address) => {
    calls.push(['GET', address])
    return { data: { data: devices } }
  })
  vi.spyOn($tenant, 'put').mockImplementation(async (...call) => void calls.push(['PUT', ...call]))
  vi.spyOn($tenant, 'post').mockImplementation(async (...call) => void calls.push(['POST', ...call]))
})

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  delete window.Capacitor
  pushSettings.projectId = ''
  session.empty()
})

const registration = (device_token: string) => ({
  notification_token: {
    user_id: 7,
    name: 'Asha Rao',
    email: 'asha@acme.example',
    device_token,
    device_flag: true,
    entity_id: 3,
    active: true,
  },
})
const read = ['GET', '/get_users_device/7']

function browser(permission: string) {
  pushSettings.projectId = 'project'
  const ask = vi.fn(async () => permission)
  vi.stubGlobal('Notification', { requestPermission: ask })
  return ask
}

test.each([
  ['there is another one', async () => ({ data: { data: [{ id: 4, device_token: 'another' }] } })],
  ['the server sends null', async () => ({ data: { data: null } })],
  [
    'the server answers 404',
    async () => {
      throw new AxiosError('Not found', '', undefined, {}, { status: 404 } as AxiosResponse)
    },
  ],
])('adds a new browser if %s', async (_, answer) => {
  browser('granted')
  vi.mocked($tenant.get).mockImplementation((address) => {
    calls.push(['GET', address])
    return answer()
  })
  await requestPermission()
  expect(calls).toEqual([read, ['POST', '/notification_token', registration('browser-token')]])
})

test('refreshes a known browser', async () => {
  browser('granted')
  devices = [{ id: 4, device_token: 'browser-token' }]
  await requestPermission()
  expect(calls).toEqual([read, ['PUT', '/update_users_device/4']])
})

test('registers the platform owner without an entity', async () => {
  browser('granted')
  session.remove('ENTITY_ID')
  await requestPermission()
  expect(calls[1]?.[2]).toMatchObject({ notification_token: { entity_id: null } })
})

test('saves nothing if the user declines, the devices cannot be loaded or there are no settings', async () => {
  browser('denied')
  await requestPermission()
  expect(calls).toEqual([])

  browser('granted')
  vi.mocked($tenant.get).mockRejectedValueOnce(new Error('no answer'))
  await requestPermission()
  expect(calls).toEqual([])

  const ask = browser('granted')
  pushSettings.projectId = ''
  await requestPermission()
  expect(ask).not.toHaveBeenCalled()
})

function phone(...permissions: string[]) {
  const listeners: { [Name in keyof ShellPushEvents]?: ((event: ShellPushEvents[Name]) => void)[] } = {}
  const answer = async () => ({ receive: permissions.shift() ?? 'denied' })
  const push: ShellPush = {
    checkPermissions: answer,
    requestPermissions: answer,
    register: async () => listeners.registration?.forEach((listener) => listener({ value: 'phone-token' })),
    addListener: async (name, listener) => void (listeners[name] ??= []).push(listener as never),
    getDeliveredNotifications: async () => [],
  }
  window.Capacitor = { Plugins: { PushNotifications: push } }
}

test('asks once on a phone, and saves its token at each sign-in', async () => {
  phone('prompt', 'granted', 'granted')
  await appRequestPermission()
  await expect.poll(() => calls).toHaveLength(2)
  expect(calls[1]).toEqual(['POST', '/notification_token', registration('phone-token')])

  await appRequestPermission()
  await expect.poll(() => calls).toHaveLength(4)
})

test('saves nothing without permission or outside the phone app', async () => {
  phone('prompt', 'denied')
  await appRequestPermission()
  delete window.Capacitor
  await appRequestPermission()
  expect(calls).toEqual([])
})
