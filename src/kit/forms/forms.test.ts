/*
 * Tests how forms treat the person filling them in: errors, unsaved changes, focus, the Enter key,
 * steps and loading. The helpers `openForm` and `openSteps` mount a form on reactive values and
 * return these together with a simulated person, so a test can change a value as the program would
 * or type and click as a user would. Where a question about leaving is expected, `mayLeave()` is
 * called first, then an answer is clicked, and only then is the promise awaited; awaiting it
 * earlier would block the test. Key presses and clicks that need special properties are dispatched
 * on the elements directly, and `settle()` comes before checks that depend on rendering.
 */
import { AxiosError, type AxiosResponse } from 'axios'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, reactive, ref, shallowRef } from 'vue'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import DateField from '../fields/DateField.vue'
import FilePick from '../fields/FilePick.vue'
import { neededRead } from '../requests/needed-read'
import type { Attachment } from '../values/files'
import { VRadio, VRadioGroup, VTextField } from 'vuetify/components'
import FormFrame from './FormFrame.vue'
import FormSteps from './FormSteps.vue'
import LeaveQuestion from './LeaveQuestion.vue'
import { mayLeave } from './leaving'
import { fingerprint } from './unsaved'

// Null, an empty text, a missing field, a flag that is off and a blank last row all count as blank
// and so as equal, whereas 0 is a value. Order and field names matter as well. `restoreBlanks`
// depends on the same comparison to recognise what was left as it was read.
test.each([
  ['an id with another type', { id: 2 }, { id: '2' }, true],
  ['an emptied field', { name: null }, { name: '' }, true],
  ['an empty line at the end', { lines: [{ a: 'x' }] }, { lines: [{ a: 'x' }, { a: '', b: [] }] }, true],
  ['a flag that is off', {}, { active: false }, true],
  ['lines in another order', ['a', 'b'], ['b', 'a'], false],
  ['a text in another field', { a: 'x' }, { b: 'x' }, false],
  ['zero', { price: null }, { price: 0 }, false],
  ['another file', [new File(['a'], 'a.pdf')], [new File(['b'], 'b.pdf')], false],
])('compares values by what they mean to the user: %s', (_, before, after, isSame) => {
  expect(fingerprint(before) === fingerprint(after)).toBe(isSame)
})

/** Opens a form with a period and files. */
function openForm(properties: object = {}) {
  const period = reactive({ name: '', from: '2026-05-10', to: '2026-05-20' })
  const files = shallowRef<Attachment[] | null>([])
  // Dates written as year, month, day sort correctly as plain text. With From at 2026-05-10, a To
  // of 2026-05-05 is smaller and yields the message, while equal dates pass.
  const inOrder = () => period.to >= period.from || 'The end is before the start'
  const field = (component: object, label: string, key: keyof typeof period, more: object = {}) =>
    h(component, {
      label,
      modelValue: period[key],
      'onUpdate:modelValue': (value: string) => (period[key] = value),
      ...more,
    })
  const Period = defineComponent(() => () => [
    h(FormFrame, { title: 'Period', saveText: 'Save', ...properties }, () => [
      field(DateField, 'From', 'from'),
      field(DateField, 'To', 'to', { rules: [inOrder] }),
      h(FilePick, { modelValue: files.value, 'onUpdate:modelValue': (value) => (files.value = value) }),
    ]),
    h(LeaveQuestion),
  ])
  // `period` is returned so that a test can change a value without the user's doing.
  return { period, person: mount(Period, () => ({})) }
}

test('removes an error that was fixed in another field, and shows new ones only for the edited field', async () => {
  // With `locksOnMessage`, "Save" is not offered as long as the form shows an error.
  const { person } = openForm({ locksOnMessage: true })
  // Typed in two steps, because a field is only checked from the second input on.
  await person.fill('To', '05-05-202')
  await person.fill('To', '05-05-2026')
  await person.see('The end is before the start')
  expect(person.offers('Save')).toBe(false)

  // The message belongs to To, which stays at 5 May. Moving From to 1 May satisfies its rule, so
  // the message must go although nobody touched To again.
  await person.fill('From', '01-05-2026')
  await person.missAfterwards('The end is before the start')
  expect(person.offers('Save')).toBe(true)

  // Now 9 May is after 5 May and the rule of To fails again, but the user is editing From, so no
  // message may appear at the other field.
  await person.fill('From', '09-05-2026')
  expect(person.reads('The end is before the start')).toBe(false)
})

test('asks before leaving only if the form has unsaved changes', async () => {
  const { period, person } = openForm()
  // A value that the form fills in by itself, before the user has touched it.
  period.from = '2026-05-01'
  await settle()
  expect(await mayLeave()).toBe(true)

  await person.fill('To', '30-05-2026')
  // Two attempts to leave overlap here. One click on "Stay" has to answer both, or the second
  // promise would stay open.
  const staying = mayLeave()
  const again = mayLeave()
  await person.click('Stay')
  expect(await Promise.all([staying, again])).toEqual([false, false])

  const leaving = mayLeave()
  await person.click('Leave')
  expect(await leaving).toBe(true)

  // 20 May is the value the form opened with. Restoring it leaves nothing unsaved, however often
  // the field was edited.
  await person.fill('To', '20-05-2026')
  expect(await mayLeave()).toBe(true)

  await person.attach('Document Upload', new File(['a'], 'a.pdf'))
  await person.see('a.pdf')
  const withFile = mayLeave()
  await person.click('Stay')
  expect(await withFile).toBe(false)
  // Removing the only file brings back the empty list from the start, so this no longer counts as
  // a change.
  await person.click('Remove a.pdf')
  expect(await mayLeave()).toBe(true)

  await person.fill('To', '30-05-2026')
  await person.click('Cancel')
  expect(await mayLeave()).toBe(true)
})

test('asks about unsaved changes if "Cancel" is pressed with a key, but not after a click', async () => {
  const onCancel = vi.fn()
  const { person } = openForm({ onCancel })
  await person.fill('To', '30-05-2026')
  const cancel = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Cancel')!
  // Like a key, `click()` sends a `detail` of 0.
  cancel.click()
  await person.click('Stay')
  expect(onCancel).not.toHaveBeenCalled()
  // To still differs from its first value, yet this click reaches the handler without a question.
  // The count of 1 also shows that the earlier attempt did not call it late.
  await person.click('Cancel')
  expect(onCancel).toHaveBeenCalledTimes(1)
})

test('waits for a pause in typing before it focuses the first field of a loaded form', async () => {
  const reading = reactive({ state: 'running', again: () => undefined })
  openForm({ reading })
  // A key with a one-character name counts as a letter and starts the pause of 1000 milliseconds.
  // It must be sent before the reading is done, or the focus would move at once.
  window.dispatchEvent(new KeyboardEvent('keydown', { key: '3' }))
  reading.state = 'done'
  await settle()
  expect(document.activeElement).toBe(document.body)
  // The focus arrives only when the rest of that second has passed in real time, so the check is
  // repeated until then.
  await expect.poll(() => document.activeElement?.closest('.v-input')?.textContent).toContain('From')
})

// The second value is the `type` of the focused element. In a read-only form no input has the
// focus, so there is none.
test.each([
  [false, 'radio'],
  [true, undefined],
])('focuses the first field unless the form is read-only (read-only: %s)', async (readonly, focused) => {
  const choice = () => h(VRadioGroup, () => h(VRadio, { label: 'Yes', value: true }))
  mount(
    defineComponent(() => () => h(FormFrame, { title: 'Tax', saveText: 'Save', readonly }, choice)),
    () => ({}),
  )
  await settle()
  // `getAttribute` returns null for a missing attribute, and `toBe` tells null from undefined.
  expect(document.activeElement?.getAttribute('type') ?? undefined).toBe(focused)
})

test('saves once on a double-click', async () => {
  const onSave = vi.fn()
  const { person } = openForm({ onSave })
  await person.click('Save')
  const button = document.querySelector('[type=submit]')!
  // A browser reports the second press of a double-click with a `detail` of 2. A dispatched click
  // also submits a form unless it is prevented, which requires `cancelable`.
  button.dispatchEvent(new MouseEvent('click', { detail: 2, bubbles: true, cancelable: true }))
  expect(onSave).toHaveBeenCalledTimes(1)
})

test.each([
  ['saves a form', false],
  ['does not approve a record', true],
])('Enter in a field %s', (_, approves) => {
  openForm({ approves })
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  document.querySelector('form input')!.dispatchEvent(enter)
  // A dispatched key press does not make the browser submit anything, so the test looks at whether
  // the default action was prevented. If it was not, a real Enter would go on to submit the form.
  expect(enter.defaultPrevented).toBe(approves)
})

/** Opens a customer in three steps, of which the second is already filled in. */
function openSteps(first = 'customer') {
  // Building has a value from the start, so only Name and Contact can fail their rules.
  const form = reactive<Record<string, string>>({ Name: '', Building: 'Tower', Contact: '' })
  const step = ref(first)
  const frame = shallowRef<InstanceType<typeof FormFrame> | null>(null)
  const field = (label: string) => () =>
    h(VTextField, {
      label,
      modelValue: form[label],
      'onUpdate:modelValue': (value: string) => (form[label] = value),
      rules: [(value: string) => Boolean(value) || `${label} is missing`],
    })
  const steps = ['customer', 'building', 'contacts'].map((value) => ({ value, title: `The ${value}` }))
  const Customer = defineComponent(() => () => [
    h(FormFrame, { ref: frame, title: 'Customer', saveText: 'Next' }, () =>
      h(
        FormSteps,
        { steps, modelValue: step.value, 'onUpdate:modelValue': (value: string) => (step.value = value) },
        { customer: field('Name'), building: field('Building'), contacts: field('Contact') },
      ),
    ),
    h(LeaveQuestion),
  ])
  const person = mount(Customer, () => ({}))
  // With the name of a step, `isValid` checks that step alone; without one, it checks the whole
  // form.
  return { form, step, person, isValid: (one?: string) => frame.value!.isValid(one) }
}

test('checks the steps one by one, and opens a hidden step that contains an error', async () => {
  const { step, person, isValid } = openSteps()
  expect(person.offers('The building')).toBe(false)
  expect(await isValid('customer')).toBe(false)
  await person.fill('Name', 'Acme')
  expect(await isValid('customer')).toBe(true)
  // Checking one step must not bring up errors in a step that the user has not reached.
  expect(person.reads('Contact is missing')).toBe(false)

  step.value = 'building'
  await settle()
  await person.click('The customer')
  // A step that was opened once can be reached again by its title. The contacts have not been
  // opened, so they are not offered, even though Building is filled in.
  expect(person.offers('The building')).toBe(true)
  expect(person.offers('The contacts')).toBe(false)

  // Name is "Acme" and Building is "Tower", so Contact is the first error. It lies in a hidden
  // step, which must be opened before its input can take the focus.
  expect(await isValid()).toBe(false)
  expect(step.value).toBe('contacts')
  await person.see('Contact is missing')
  expect(document.activeElement).toBe(document.querySelector('[data-step="contacts"] input'))
})

test('Enter leads to the field that is missing if the form cannot be saved yet, but not into another step', async () => {
  const rules = [(text: string | null) => Boolean(text) || 'required']
  const field =
    (label: string, more = {}) =>
    () =>
      h(VTextField, { label, ...more })
  const steps = [
    { value: 'place', title: 'Place' },
    { value: 'owner', title: 'Owner' },
  ]
  const onSave = vi.fn()
  mount(FormFrame as object, () => ({ title: 'Lift', saveText: 'Save', ready: false, onSave }), {
    default: () => [
      h(
        FormSteps as object,
        { modelValue: 'place', steps, tabs: true },
        { place: field('Place'), owner: field('Owner', { rules }) },
      ),
      field('Code')(),
      field('Name', { rules })(),
    ],
  })
  await settle()
  const labels = () => document.activeElement!.closest('.v-input')?.querySelector('label')?.textContent
  // Each pair names the field where Enter is pressed and the field focused afterwards. From Place
  // the focus stays, as nothing is missing in that step. From Code it goes to Name and passes over
  // Owner, which is also empty but lies in the hidden tab.
  for (const [from, to] of [
    ['Place', 'Place'],
    ['Code', 'Name'],
  ]) {
    const label = [...document.querySelectorAll('label')].find(({ textContent }) => textContent === from)!
    const input = label.closest('.v-input')!.querySelector('input')!
    input.focus()
    input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }))
    await settle()
    expect(labels()).toBe(to)
  }
  expect(onSave).not.toHaveBeenCalled()
})

test('does not ask before leaving if a step was only opened', async () => {
  const { step, person } = openSteps()
  await person.click('The customer')
  step.value = 'building'
  await settle()
  await person.click('The customer')
  expect(await mayLeave()).toBe(true)

  await person.click('The building')
  // Replacing "Tower" with "Annex" is a real change, unlike the mere opening of steps before.
  await person.fill('Building', 'Annex')
  const leaving = mayLeave()
  await person.click('Stay')
  expect(await leaving).toBe(false)
})

test('opens the tab that the arrow keys reach, even in nested steps', async () => {
  const steps = ['one', 'two'].map((value) => ({ value, title: `Block ${value}` }))
  const [outer, inner] = [ref('all'), ref('one')]
  mount(FormSteps, () => ({ modelValue: outer.value, steps: [{ value: 'all', title: 'All' }] }), {
    all: () =>
      h(
        FormSteps as object,
        {
          steps,
          tabs: true,
          modelValue: inner.value,
          'onUpdate:modelValue': (name: string) => (inner.value = name),
        },
        { one: () => h('input', { id: 'one' }), two: () => h('input', { id: 'two' }) },
      ),
  })
  await settle()
  // This takes the first two tabs on the page. It works because the outer steps are mounted
  // without `tabs`, so those of the inner ones come first.
  const [first, second] = document.querySelectorAll<HTMLElement>('[role="tab"]')
  first!.focus()
  first!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }))
  await settle()
  expect(inner.value).toBe('two')
  expect(document.activeElement).toBe(second)

  // An arrow key leaves the focus on the tab, so that the next arrow key can move on. A click
  // instead leads into the first field of the opened step.
  first!.click()
  await settle()
  expect(document.activeElement!.id).toBe('one')
})

test('says that a record cannot be changed here, and offers no retry, if the server answers 404', async () => {
  // Only the status in the last argument, the response, matters here; the other arguments are
  // fillers.
  const missing = new AxiosError('missing', '', undefined, null, { status: 404 } as AxiosResponse)
  const { person } = openForm({ reading: neededRead(() => Promise.reject(missing)) })
  await person.see('This is not available here, or no longer exists')
  expect(person.offers('Try again')).toBe(false)
  expect(person.offers('Save')).toBe(false)
})

test('names the progress bar of a form that is loading', () => {
  openForm({ reading: { state: 'running', again: () => undefined } })
  const bars = [...document.querySelectorAll('.v-card__loader [role=progressbar]')]
  // Comparing the whole list also proves that there is exactly one progress bar.
  expect(bars.map((bar) => bar.getAttribute('aria-label'))).toEqual(['Loading'])
})
