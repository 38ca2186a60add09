/*
 * Runs three kinds of dialogs through the same rules for leaving: unsaved changes bring up a
 * question, and unchanged fields let the dialog close at once. The dialogs are render functions
 * over the shared refs `isOpen`, `busy` and `name`, so a test steers them by setting a ref and
 * reads the outcome from `isOpen`. `open` mounts `LeaveQuestion` beside the dialog, because the
 * answer to the question is clicked there. Later tests cover saving, the accessible name and where
 * the focus goes.
 */
import { beforeEach, expect, test } from 'vitest'
import { defineComponent, h, ref, type Component, type VNode } from 'vue'
import { VTextField } from 'vuetify/components/VTextField'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import FormFrame from '../forms/FormFrame.vue'
import LeaveQuestion from '../forms/LeaveQuestion.vue'
import { mayLeave } from '../forms/leaving'
import CardDialog from './CardDialog.vue'
import PageDialog from './PageDialog.vue'
import SubjectDialog from './SubjectDialog.vue'

const QUESTION = 'Leave without saving?'
const isOpen = ref(true)
const busy = ref(false)
const name = ref('Goa')
const close = () => (isOpen.value = false)
// The refs outlive a single test, and several tests leave the dialog closed or the name changed.
beforeEach(() => {
  isOpen.value = true
  busy.value = false
  name.value = 'Goa'
})

const field = () =>
  h(VTextField, {
    label: 'Name',
    modelValue: name.value,
    'onUpdate:modelValue': (text: string) => (name.value = text),
  })
/**
 * Only the form in a `SubjectDialog` gets `onCancel`; the page dialog is closed through its own
 * `onBack`.
 */
const form = (onCancel?: () => void) =>
  h(FormFrame, { title: 'Region', saveText: 'Save', busy: busy.value, onCancel }, field)

/**
 * Each entry is a function, so that the refs are read again on every render. `isOpen.value ||
 * null` turns false into null, the subject of a closed dialog.
 */
const dialogs = {
  'a form in a dialog': () =>
    h(SubjectDialog as object as Component, { subject: isOpen.value || null }, () => form(close)),
  'a page above the page': () =>
    h(
      PageDialog as object as Component,
      { subject: isOpen.value || null, title: 'Region', onBack: close },
      () => form(),
    ),
  'a small dialog': () =>
    h(
      CardDialog as object as Component,
      { modelValue: isOpen.value, title: 'Region', confirmText: 'Save', 'onUpdate:modelValue': close },
      { default: field },
    ),
}

const open = (draw: () => VNode) =>
  mount(
    defineComponent(() => () => [draw(), h(LeaveQuestion)]),
    () => ({}),
  )

/**
 * The key is sent to the window, not to a field, so it does not depend on where the focus is.
 */
async function escape() {
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  await settle()
}

test.each(Object.entries(dialogs))(
  'Escape cancels %s, but asks first if something has changed',
  async (_, draw) => {
    const person = open(draw)
    await person.fill('Name', 'Konkan')
    await escape()
    await person.see(QUESTION)
    await person.click('Stay')
    // The question has to be gone before `mayLeave` raises it again, or the next click on Stay
    // could hit the old one.
    await person.missAfterwards(QUESTION)
    expect(isOpen.value).toBe(true)
    expect(await person.valueOf('Name')).toBe('Konkan')

    // The page also asks about changes in its dialogs.
    const leaving = mayLeave()
    // `leaving` is awaited only after this click, because it stays pending until the question is
    // answered.
    await person.click('Stay')
    expect(await leaving).toBe(false)
    await person.missAfterwards(QUESTION)

    // Typing the original name back counts as no change, so Escape closes the dialog without
    // asking.
    await person.fill('Name', 'Goa')
    await escape()
    await expect.poll(() => isOpen.value).toBe(false)
    expect(person.reads(QUESTION)).toBe(false)
    // Once closed, the dialog no longer holds up leaving the page.
    expect(await mayLeave()).toBe(true)
  },
)

test('asks when the arrow of a page dialog is clicked, and stays open while its form is being saved', async () => {
  const person = open(dialogs['a page above the page'])
  await person.fill('Name', 'Konkan')
  busy.value = true
  // Lets the new `busy` reach the form before Escape is pressed.
  await settle()
  await escape()
  expect(person.reads(QUESTION)).toBe(false)
  busy.value = false

  await person.click('Back')
  await person.see(QUESTION)
  await person.click('Leave')
  await expect.poll(() => isOpen.value).toBe(false)
})

test('takes its name from its heading, and returns the focus if its host removes it', async () => {
  // Starts closed, so that the button can have the focus before the dialog opens.
  isOpen.value = false
  const person = open(() =>
    h('div', [
      h('button', { onClick: () => (isOpen.value = true) }, 'View'),
      isOpen.value && dialogs['a page above the page'](),
    ]),
  )
  const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'View')!
  button.focus()
  await person.click('View')
  const dialog = () => document.querySelector('[role=dialog]')
  await expect.poll(() => dialog()?.getAttribute('aria-label')).toBe('Region')
  ;(document.activeElement as HTMLElement).blur()
  // Here the host drops the whole component instead of passing a null subject, so the focus has to
  // return while the dialog is being removed.
  isOpen.value = false
  await expect.poll(() => document.activeElement).toBe(button)
})

test('returns the focus to its field if the user stays after a click outside', async () => {
  const person = open(dialogs['a small dialog'])
  await person.fill('Name', 'Malabar')
  const input = document.querySelector<HTMLElement>('.v-dialog input')!
  const scrim = document.querySelector<HTMLElement>('.v-dialog .v-overlay__scrim')!
  input.focus()
  // Scripted events do not move the focus, so the blur is done by hand between `pointerdown` and
  // `mousedown`. By the time of the click, the input has already lost the focus.
  scrim.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  input.blur()
  scrim.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  scrim.click()
  await person.see(QUESTION)
  await person.click('Stay')
  await expect.poll(() => document.activeElement).toBe(input)
})
