/*
 * Mounts the confirmation and the alert in one app, opens them through their component refs, and
 * checks what the returned promises resolve to. The tests find the dialog in the document and act
 * on it with clicks and key events, as a user would. The loading cover gets an app of its own,
 * because its test also checks what happens after it is removed.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createApp, h, nextTick, type App } from 'vue'
import { createLook } from '@/kit/look/look'
import AlertPopup from './AlertPopup.vue'
import DeleteConfirmation from './DeleteConfirmation.vue'
import OverlayLoader from './OverlayLoader.vue'

let app: App
let confirm: InstanceType<typeof DeleteConfirmation>
let alert: InstanceType<typeof AlertPopup>

beforeEach(() => {
  app = createApp(() => [
    h(DeleteConfirmation, { ref: (it) => void (confirm = it as typeof confirm) }),
    h(AlertPopup, { ref: (it) => void (alert = it as typeof alert) }),
  ])
  app.use(createLook()).mount(document.body.appendChild(document.createElement('div')))
})
afterEach(() => {
  app.unmount()
  document.body.replaceChildren()
})

/**
 * Searches again on each call, because the active overlay changes between and within tests.
 */
const dialog = () => document.querySelector<HTMLElement>('.v-overlay--active .v-overlay__content')!

async function press(name: string) {
  // Vue renders an opened dialog in its next flush; before that, there is no button to click.
  await nextTick()
  const button = [...dialog().querySelectorAll('button')].find((item) => item.textContent?.trim() === name)
  button!.click()
}

test.each([
  ['Yes', true],
  ['Cancel', false],
])('a confirmation resolves when the user clicks %s', async (button, expected) => {
  const answer = confirm.open('Delete', 'Are you sure?', { width: 600 })
  await press(button)
  expect(await answer).toBe(expected)
})

test('Escape counts as Cancel, and options also apply to the next call', async () => {
  const first = confirm.open('Delete', 'This contact?', { width: 600 })
  // Opening again while the first question is unanswered settles that one with false. No width is
  // passed here, so the 600px below come from the first call.
  const second = confirm.open('Delete', 'This building?')
  expect(await first).toBe(false)
  await nextTick()
  expect(dialog().textContent).toContain('This building?')
  expect(dialog().style.maxWidth).toBe('600px')

  dialog().dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
  expect(await second).toBe(false)
})

test('an alert looks like an error by default, and resolves when its page closes', async () => {
  void alert.open('Server Error')
  await nextTick()
  expect(dialog().innerHTML).toContain('#ff5252')
  const answer = alert.open('Lift Details Updated successfully', 'success')
  await nextTick()
  expect(dialog().innerHTML).toContain('#4caf50')
  // Nobody has answered the alert; without the removal settling its promise, the next line would
  // wait until the test times out.
  app.unmount()
  expect(await answer).toBe(false)
})

test('the loading cover blocks typing, but not Tab', () => {
  const cover = createApp(() => h(OverlayLoader, { overlay_load: true }))
  const root = document.body.appendChild(document.createElement('div'))
  cover.mount(root)
  // `dispatchEvent` returns false once a handler calls `preventDefault`, which works only on
  // events created as cancelable.
  const isHeldBack = (event: Event) => !root.dispatchEvent(event)
  const key = (name: string) => new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true })
  expect(['a', 'Enter', 'Tab'].map((name) => isHeldBack(key(name)))).toEqual([true, true, false])
  expect(isHeldBack(new Event('beforeinput', { bubbles: true, cancelable: true }))).toBe(true)
  cover.unmount()
  // Shows that the blocking ends with the cover and no listener stays behind.
  expect(isHeldBack(key('a'))).toBe(false)
})
