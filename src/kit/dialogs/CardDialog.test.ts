/*
 * Mounts `CardDialog` in small host components and checks when its action runs and when it closes.
 * The hosts hold the model in a ref, so a closed dialog shows as null or false there, and an open
 * one as the unchanged value. Mocked actions and a hand-held promise decide when each step ends,
 * so the tests can look at the state in between.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { VTextField } from 'vuetify/components/VTextField'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import FilePick from '../fields/FilePick.vue'
import { required } from '../fields/required'
import LeaveQuestion from '../forms/LeaveQuestion.vue'
import CardDialog from './CardDialog.vue'

test('checks its fields, waits for its action, and closes only if that succeeds', async () => {
  const record = ref<{ name: string } | null>({ name: 'Goa' })
  const reason = ref('')
  const action = vi.fn<(asked: unknown) => Promise<unknown>>()
  const field = () =>
    h(VTextField, {
      label: 'Reason',
      rules: [required('Reason is required')],
      modelValue: reason.value,
      'onUpdate:modelValue': (text: string) => (reason.value = text),
    })
  const Dialog = defineComponent(
    () => () =>
      h(
        CardDialog<{ name: string } | null>,
        {
          modelValue: record.value,
          'onUpdate:modelValue': (set) => (record.value = set),
          title: 'Close region',
          confirmText: 'Close it',
          action,
        },
        { default: field },
      ),
  )
  const person = mount(Dialog, () => ({}))
  // The button gets the focus first, so that finding it in the input afterwards proves that the
  // failed check moved it.
  const button = document.querySelector<HTMLElement>('[type="submit"]')!
  button.focus()
  button.click()
  await person.see('Reason is required')
  expect(action).not.toHaveBeenCalled()
  expect(document.activeElement?.localName).toBe('input')

  await person.fill('Reason', 'Sold')
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  await settle()
  expect(record.value).not.toBeNull()

  // An action that resolves to false keeps the dialog open without throwing. Resolving to
  // undefined, as further down, counts as success.
  action.mockResolvedValueOnce(false)
  await person.click('Close it')
  await expect.poll(() => action).toHaveBeenCalledWith({ name: 'Goa' })
  // Closing would happen after the action has resolved, so the test waits before it checks that
  // the record is still there.
  await settle()
  expect(record.value).not.toBeNull()

  action.mockResolvedValueOnce(undefined)
  await person.click('Close it')
  await expect.poll(() => record.value).toBeNull()
})

test('waits for files that are still being read, and saves nothing if one of them is rejected', async () => {
  const isOpen = ref(true)
  const action = vi.fn<() => boolean>(() => false)
  // Holds the resolver of the latest `take`, so the test decides when reading ends and whether the
  // file is accepted.
  let finish: (isTaken: boolean) => void = () => undefined
  const take = () => new Promise<boolean>((resolve) => (finish = resolve))
  const Dialog = defineComponent(
    () => () =>
      h(
        CardDialog<boolean>,
        { modelValue: isOpen.value, title: 'Photos', confirmText: 'Save', action },
        { default: () => h(FilePick, { take }) },
      ),
  )
  const person = mount(Dialog, () => ({}))

  // The rejected file has to come first: the mock counts calls over both rounds, so the expected
  // counts are 0 and then 1.
  for (const isTaken of [false, true]) {
    await person.attach('Document Upload', new File(['a'], 'a.png'))
    await person.click('Save')
    await settle()
    // Save has been clicked, but the promise of `take` is still pending, so the action has to
    // wait.
    expect(action).not.toHaveBeenCalled()
    finish(isTaken)
    await settle()
    expect(action).toHaveBeenCalledTimes(isTaken ? 1 : 0)
  }
})

test('asks before cancelling if the last attempt saved only part of the data', async () => {
  const record = ref<boolean>(true)
  const Dialog = defineComponent(() => () => [
    h(CardDialog<boolean>, {
      modelValue: record.value,
      'onUpdate:modelValue': (set) => (record.value = set),
      title: 'Visits',
      // Nothing is typed in this test, so this alone makes Cancel ask.
      halfStored: () => true,
    }),
    h(LeaveQuestion),
  ])
  const person = mount(Dialog, () => ({}))
  await person.click('Cancel')
  await person.see('Leave without saving?')
  // The question is open but not answered, so the model must not have changed yet.
  expect(record.value).toBe(true)
  await person.click('Leave')
  await expect.poll(() => record.value).toBe(false)
})
